# The entry names the game by its whole path, so it is written while installing, when the prefix is known.
get_filename_component(prefix "${CMAKE_INSTALL_PREFIX}/" ABSOLUTE)
cmake_path(APPEND prefix bin/quenrel OUTPUT_VARIABLE program)
cmake_path(APPEND prefix share/applications/quenrel.desktop OUTPUT_VARIABLE entry)
set(command "${program}")
if(NOT program MATCHES "^[-+./_0-9A-Za-z]+$")  # only then, since xdg-open knows no quotes
  set(command "\"${program}\"")
endif()

message(STATUS "Installing: $ENV{DESTDIR}${entry}")
configure_file("${CMAKE_CURRENT_LIST_DIR}/quenrel.desktop.in" "$ENV{DESTDIR}${entry}" @ONLY NO_SOURCE_PERMISSIONS)
list(APPEND CMAKE_INSTALL_MANIFEST_FILES "${entry}")

# Browsers look for who opens our links in an index beside the entries. KDE comes without the tool that writes it.
if("$ENV{DESTDIR}" STREQUAL "")
  cmake_path(GET entry PARENT_PATH entries)
  execute_process(COMMAND update-desktop-database "${entries}" RESULT_VARIABLE result ERROR_QUIET)
  if(NOT result EQUAL 0 AND NOT EXISTS "${entries}/mimeinfo.cache")
    file(WRITE "${entries}/mimeinfo.cache" "[MIME Cache]\nx-scheme-handler/quenrel=quenrel.desktop;\n")
  endif()
endif()
