# A save carries the release's version in its envelope, whose reader knows only 5.0.0 to 9.19.19.
set(settings_file ${PROJECT_SOURCE_DIR}/assets/data/ZRSettings.asset)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${settings_file})
file(READ ${settings_file} settings)
if(NOT settings MATCHES "ReleaseVersion=\"[5-9]\\.1?[0-9](\\.1?[0-9](\\.[0-9]+)?)?(dev)?\"")
  message(FATAL_ERROR "ReleaseVersion in ${settings_file} must be from 5.0.0 to 9.19.19, with no part above 19")
endif()
