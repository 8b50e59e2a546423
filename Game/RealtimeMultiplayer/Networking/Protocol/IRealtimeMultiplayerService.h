#pragma once

#include <memory>
#include <span>
#include <string>

#include "Engine/Base/Color.h"
#include "Engine/Base/Event.h"
#include "Engine/Base/Math.h"

namespace quenrel {

enum class LineDrawnType;
struct FinalDrawingAnimationPlan;
struct FinalStrokeData;

struct PublicRoomInfoDTO {
    std::string RoomName;
    std::string HostName;
    std::string DrawingId;
    int PlayerCount = 0;
    int MaxPlayers = 0;
    bool HasPassword = false;
    bool IsStarted = false;
};

// Drawing together at the same time. Outside a room nothing is sent.
class IRealtimeMultiplayerService {
public:
    virtual ~IRealtimeMultiplayerService() = default;
    Event<int, const FinalDrawingAnimationPlan&> OnFinalAnimationPlanReceived;  // with the sender's actor number

    virtual int LocalActorNumber() const = 0;  // 0 outside a room
    virtual void SendBeginLine(Vec3 point, float width, Color color, int actorNumber, const std::string& sortingLayer,
                               int sortingOrder, int stepIndex, LineDrawnType lineType) = 0;
    virtual void SendAppendLine(std::span<const float> xs, std::span<const float> ys) = 0;
    virtual void SendEndLine(int actorNumber) = 0;
    virtual void SendFinalStroke(const FinalStrokeData& stroke) = 0;
    virtual void SendFinalAnimationPlan(int actorNumber, const FinalDrawingAnimationPlan* plan) = 0;
    virtual std::string GetLocalRealtimePlayerId() = 0;
};

}  // namespace quenrel
