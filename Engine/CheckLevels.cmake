# The order of the engine's folders.
include(${CMAKE_CURRENT_LIST_DIR}/../scripts/Levels.cmake)

function(level_of file folder)
  if(file STREQUAL Standard.h)
    set(${folder} Base PARENT_SCOPE)
  endif()
endfunction()

check_levels(Engine Base Async Data Scene Spline Graphics Tween UI Platform Testing)
