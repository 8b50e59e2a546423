// The words that the players of a room have agreed on. Games of other builds speak them too.
#pragma once

#include <cstddef>

namespace quenrel {

// The calls, each with its arguments. They go to all others unless it says otherwise. A player is named by their own
// number.
namespace RealtimeCalls {
inline constexpr char BeginLine[] = "OnReceiveBeginLine";                              // BeginLineData
inline constexpr char AppendLine[] = "OnReceiveAppendLine";                            // AppendLineData
inline constexpr char EndLine[] = "OnReceiveEndLine";                                  // player
inline constexpr char RemoveLine[] = "OnReceiveRemoveLine";                            // player, the stroke's name
inline constexpr char Progress[] = "OnReceiveProgress";                                // player, 0..1
inline constexpr char DrawStats[] = "OnReceiveDrawStats";                              // DrawStatsDTO
inline constexpr char Emoji[] = "OnReceiveEmoji";                                      // player, emoji
inline constexpr char FinalStroke[] = "OnReceiveFinalStroke";                          // FinalStrokeData; only heard
inline constexpr char FinalStrokeChunk[] = "OnReceiveFinalStrokeChunk";                // a chunk
inline constexpr char FinalAnimationPlanChunk[] = "OnReceiveFinalAnimationPlanChunk";  // a chunk
inline constexpr char DrawingSnapshotRequest[] = "OnReceiveDrawingSnapshotRequest";    // player, whose; to one
inline constexpr char DrawingSnapshotChunk[] = "OnReceiveDrawingSnapshotChunk";        // a chunk; to who asked
}  // namespace RealtimeCalls

namespace RoomKeys {
inline constexpr char Password[] = "pwd";                // text, empty without one
inline constexpr char Public[] = "pub";                  // bool
inline constexpr char Go[] = "go";                       // bool: the match has started
inline constexpr char Host[] = "host";                   // text: the creator's nickname
inline constexpr char DrawingId[] = "dId";               // text
inline constexpr char ForceSameDrawing[] = "forceDraw";  // bool
inline constexpr char HasPassword[] = "hasPw";           // bool
// Who draws which part. The master writes the four together.
inline constexpr char PartMode[] = "pMode";    // "order" or "random"
inline constexpr char PartVersion[] = "pVer";  // int
inline constexpr char PartSeed[] = "pSeed";    // int
inline constexpr char PartMap[] = "pMap";      // "player:part;player:part"
}  // namespace RoomKeys

// Everybody writes only their own.
namespace PlayerKeys {
inline constexpr char PlayerId[] = "rtPid";       // text: the account's, on whichever machine
inline constexpr char Avatar[] = "av";            // JSON text
inline constexpr char Capabilities[] = "rtCaps";  // bits
inline constexpr char Ready[] = "rdy";            // bool
inline constexpr char ReadyLong[] = "ready";      // the same once more
inline constexpr char PartAck[] = "pAck";         // int: the accepted PartVersion
inline constexpr char UserId[] = "uid";           // text; only read
}  // namespace PlayerKeys

// Bytes are UTF-8; characters are 16-bit units.
namespace RealtimeLimits {
inline constexpr size_t MaxRpcBytes = 490;   // any one message
inline constexpr size_t MaxJsonBytes = 410;  // a record that is sent whole
inline constexpr size_t MaxAvatarChars = 1800;
}  // namespace RealtimeLimits

}  // namespace quenrel
