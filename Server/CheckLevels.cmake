# The order of the server's folders. README.md beside this file says what each is for.
include(${CMAKE_CURRENT_LIST_DIR}/../scripts/Levels.cmake)
set(outside "Engine/Base/|Engine/Data/")

check_levels(Server
  Common
  Rooms
  Input
  Storage
  Accounts
  Push
  Friends
  Objects
  Events
  Join
  Api
  Sockets
  Shell
  Testing
)
