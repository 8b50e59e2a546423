# check_levels(ROOT FOLDER ...) fails the build unless the folders of ROOT use each other from the top down only:
#
# - A file includes its own folder and those before it, and of other roots only what `outside` matches.
# - Every folder that holds sources is in the list, and has its line in the README beside the list.
# - Tests may include anything, and nobody else includes `Testing`.
#
# The caller may define level_of(FILE FOLDER), to count a file to another folder than it lies in, and
# is_exception(FILE INCLUDE RESULT).
cmake_minimum_required(VERSION 3.25)
get_filename_component(top ${CMAKE_CURRENT_LIST_DIR} DIRECTORY)

function(find_level file result)
  string(REGEX REPLACE "^${root}/?" "" file ${file})
  get_filename_component(folder ${file} DIRECTORY)
  if(COMMAND level_of)
    level_of(${file} folder)
  endif()
  list(FIND folders "${folder}" level)
  set(${result} ${level} PARENT_SCOPE)
endfunction()

function(check_levels root)
  set(folders ${ARGN})
  file(READ ${top}/${root}/README.md map)
  foreach(folder ${folders})
    if(NOT map MATCHES "`${folder}`")
      message(SEND_ERROR "${root}/README.md doesn't say what `${folder}` is for")
    endif()
  endforeach()

  file(GLOB_RECURSE files RELATIVE ${top} ${top}/${root}/*.h ${top}/${root}/*.cpp)
  foreach(file ${files})
    find_level(${file} own)
    if(own EQUAL -1)
      message(SEND_ERROR "${file}: its folder is not in the list of ${root}/CheckLevels.cmake")
      continue()
    elseif(file MATCHES "Tests\\.(cpp|h)$|/Testing/")
      continue()
    endif()

    file(STRINGS ${top}/${file} includes REGEX "^ *# *include *(\"|<(Engine|Game|Server)/)")
    list(TRANSFORM includes REPLACE "^[^\"<]*[\"<]([^\">]*).*" "\\1")
    foreach(include ${includes})
      set(allowed FALSE)
      if(include MATCHES "/Testing/|\\.\\./")
      elseif(include MATCHES "^${root}/")
        find_level(${include} used)
        if(used GREATER -1 AND used LESS_EQUAL own)
          set(allowed TRUE)
        endif()
      elseif(outside AND include MATCHES "^(${outside})")
        set(allowed TRUE)
      endif()
      if(NOT allowed AND COMMAND is_exception)
        is_exception(${file} ${include} allowed)
      endif()
      if(NOT allowed)
        message(SEND_ERROR "${file} may not include ${include}: see the order in ${root}/README.md")
      endif()
    endforeach()
  endforeach()
endfunction()
