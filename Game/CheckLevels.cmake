# The order of the game's folders. README.md beside this file says what each is for.
include(${CMAKE_CURRENT_LIST_DIR}/../scripts/Levels.cmake)
set(outside "Engine/")

function(level_of file folder)
  if(file MATCHES "^main\\.cpp$|^Robot/|^[^/]+/[^/]+Types\\.(h|cpp)$")
    set(${folder} App PARENT_SCOPE)
  endif()
endfunction()

# Screens enter each other, and the robot has a server in its process.
function(is_exception file include result)
  if(file MATCHES "State\\.cpp$" AND include MATCHES "^Game/.*State\\.h$")
    set(${result} TRUE PARENT_SCOPE)
  elseif(file MATCHES "^Game/Robot/" AND include MATCHES "^Server/")
    set(${result} TRUE PARENT_SCOPE)
  endif()
endfunction()

check_levels(Game
  # the parts
  Infrastructure/Assets
  Infrastructure/Localization
  Infrastructure/Runtime
  Infrastructure/Widgets
  Infrastructure/Dialogs
  Infrastructure/Banners
  Infrastructure/States
  Services/Device
  Social/Cloud
  Services/Outreach
  Services/Adverts
  DrawScripts/Brushes
  DrawScripts/Input
  DrawScripts/Meshes
  DrawScripts/Effects
  DrawScripts/Strokes
  DrawScripts/Drawers
  GuidedDrawing/Polylines
  GuidedDrawing/Hints
  GuidedDrawing/Scoring
  GuidedDrawing/Session
  GuidedDrawing/FinalAnimation
  GuidedDrawing/Templates
  DrawingLibrary/Catalogue
  DrawingLibrary/Packs
  DrawingLibrary/Records
  DrawingLibrary/Saving
  DrawingLibrary/Tiles
  Services/Analytics
  Avatar/Layers
  Avatar/Service
  Achievement/Awards
  Achievement/Progress
  Achievement/Player
  Social/Friends
  Social/Dialogs
  SoloDrawing/Easel
  SoloDrawing/Controls
  SoloDrawing/Result
  Multiplayer/Storage
  Multiplayer/Hud
  Multiplayer/Results
  Multiplayer/Timeline
  Multiplayer/Ghosts
  RealtimeMultiplayer/Networking/Client
  RealtimeMultiplayer/Networking/Protocol
  RealtimeMultiplayer/Networking/Drawing
  RealtimeMultiplayer/Networking/Match
  RealtimeMultiplayer/Networking/Rooms
  RealtimeMultiplayer/Networking/Service
  RealtimeMultiplayer/MatchFlow/Lines
  RealtimeMultiplayer/MatchFlow/Room
  DadiZaze/Rules
  DadiZaze/Characters
  DadiZaze/Battle
  DadiZaze/Hud
  # the screens
  DrawingLibrary/Menu
  DrawingLibrary/Sketchbook
  DrawingLibrary/Replay
  Avatar/Editor
  Achievement/FriendsTab
  Achievement/Profile
  SoloDrawing/Flow
  Multiplayer/List
  Multiplayer/Match
  RealtimeMultiplayer/MatchFlow/Entry
  RealtimeMultiplayer/MatchFlow/Lobby
  RealtimeMultiplayer/MatchFlow/Match
  DadiZaze/Screens
  Social/Inbox
  # the whole
  App
  # the tools
  Tools/Frame
  Tools/Quality
  Tools/Downloads
  Tools/Replay
  Tools/Moderation
  Tools/Battles
  Tools/Cleanup
  Tools/Splines
  Tools/Catalogue
  Tools/Art
  Tools/Program
  Testing
)
