# Every folder of sources is an object library of its own; together they are the shared library.

# What all code compiles with: include paths, libraries and the precompiled standard headers.
add_library(zyncmd_common INTERFACE)
target_include_directories(zyncmd_common INTERFACE ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR}/platform ${CMAKE_SOURCE_DIR})
target_link_libraries(zyncmd_common INTERFACE Boost::regex pugixml::pugixml TBB::tbb TBB::tbbmalloc Threads::Threads)

add_library(zyncmd_headers OBJECT ${CMAKE_SOURCE_DIR}/cmake/precompiled.cpp)
target_link_libraries(zyncmd_headers PRIVATE zyncmd_common)
target_precompile_headers(zyncmd_headers PRIVATE
  <algorithm> <array> <cmath> <cstdint> <functional> <map> <memory> <optional> <span> <string> <string_view> <vector>)

# The sources of the current folder, found anew at every build. Arguments are compile options of this folder alone.
function(zyncmd_folder)
  file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(MAKE_C_IDENTIFIER ${folder} name)
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  add_library(${name} OBJECT ${sources})
  target_link_libraries(${name} PRIVATE zyncmd_common)
  if(ARGN)
    target_compile_options(${name} PRIVATE ${ARGN})
  else()
    target_precompile_headers(${name} REUSE_FROM zyncmd_headers)
  endif()
  target_sources(zyncmd PRIVATE $<TARGET_OBJECTS:${name}>)
endfunction()

# Adds each folder below `root` that has a CMakeLists.txt.
function(zyncmd_add_folders root)
  file(GLOB_RECURSE lists CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${root}/CMakeLists.txt)
  foreach(list ${lists})
    get_filename_component(folder ${list} DIRECTORY)
    add_subdirectory(${folder})
  endforeach()
endfunction()

# A program that runs as one of the products. They are made with the finished library, so only linking waits for them.
function(zyncmd_needs_products program)
  set(config ${CMAKE_BINARY_DIR}/config)
  set_target_properties(${program} PROPERTIES LINK_DEPENDS "${config}/product.cfg;${config}/rooms/product.cfg")
endfunction()
