# What find_package(zyncmd) reads.
include(CMakeFindDependencyMacro)
find_dependency(Boost 1.74)
include(${CMAKE_CURRENT_LIST_DIR}/zyncmdTargets.cmake)
