# The order of the engine's folders.
include(${CMAKE_CURRENT_LIST_DIR}/../scripts/Levels.cmake)

function(level_of file folder)
  if(file STREQUAL Standard.h)
    set(${folder} Base PARENT_SCOPE)
  elseif(file MATCHES "^(Graphics|UI)/")  # with the folders inside them
    set(${folder} ${CMAKE_MATCH_1} PARENT_SCOPE)
  endif()
endfunction()

check_levels(Engine Base Async Data Scene Spline Graphics Tween UI Platform Services Network Testing)
