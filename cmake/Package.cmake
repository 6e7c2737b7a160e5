# What `cmake --install` gives to programs around the library: find_package(zyncmd), zyncmd::zyncmd, <zyncmd/...>.
include(CMakePackageConfigHelpers)

# Classes change their layout with every release, so a program runs with the one that it was built for.
set_target_properties(zyncmd PROPERTIES VERSION ${PROJECT_VERSION} SOVERSION ${PROJECT_VERSION})
# The library calls its own classes, also where the program has a "Project" of its own. So a variable that changes is
# reached through functions of a .cpp: if code in a header used it, the program would have a second one.
target_link_options(zyncmd PRIVATE -Wl,-Bsymbolic)
target_compile_features(zyncmd INTERFACE cxx_std_20)
target_link_libraries(zyncmd INTERFACE Boost::headers)
install(TARGETS zyncmd EXPORT zyncmdTargets INCLUDES DESTINATION ${CMAKE_INSTALL_INCLUDEDIR})

install(CODE "set(sources ${CMAKE_SOURCE_DIR})
set(headers \${CMAKE_INSTALL_PREFIX}/${CMAKE_INSTALL_INCLUDEDIR}/zyncmd)")
install(SCRIPT cmake/HeaderPaths.cmake)

set(package ${CMAKE_INSTALL_LIBDIR}/cmake/zyncmd)
write_basic_package_version_file(zyncmdConfigVersion.cmake COMPATIBILITY ExactVersion)
install(FILES cmake/zyncmdConfig.cmake ${CMAKE_CURRENT_BINARY_DIR}/zyncmdConfigVersion.cmake DESTINATION ${package})
install(EXPORT zyncmdTargets NAMESPACE zyncmd:: DESTINATION ${package})
