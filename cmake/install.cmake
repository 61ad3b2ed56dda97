# Headers, libraries, and what CMake and pkg-config need to find them.
include(CMakePackageConfigHelpers)

install(TARGETS olmi olmcore EXPORT olmi LIBRARY DESTINATION ${CMAKE_INSTALL_LIBDIR})
install(DIRECTORY include/ DESTINATION ${CMAKE_INSTALL_INCLUDEDIR} FILES_MATCHING PATTERN *.h)
install(EXPORT olmi FILE olmiConfig.cmake NAMESPACE olmi:: DESTINATION ${CMAKE_INSTALL_LIBDIR}/cmake/olmi)

write_basic_package_version_file(${CMAKE_BINARY_DIR}/olmiConfigVersion.cmake COMPATIBILITY SameMajorVersion)
install(FILES ${CMAKE_BINARY_DIR}/olmiConfigVersion.cmake DESTINATION ${CMAKE_INSTALL_LIBDIR}/cmake/olmi)

# From the pkg-config file, so that it holds wherever the library is installed or moved to.
file(RELATIVE_PATH includes ${CMAKE_INSTALL_FULL_LIBDIR}/pkgconfig ${CMAKE_INSTALL_FULL_INCLUDEDIR})
configure_file(cmake/olmi.pc.in ${CMAKE_BINARY_DIR}/olmi.pc @ONLY)
install(FILES ${CMAKE_BINARY_DIR}/olmi.pc DESTINATION ${CMAKE_INSTALL_LIBDIR}/pkgconfig)
