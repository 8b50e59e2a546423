// What every stroke drawer does, whatever it draws with. Created, Initialize, ApplySettings, Activate; Deactivate and
// Activate as often as wanted; Shutdown is final. Calls out of this order log one line and change nothing.
#pragma once

#include <memory>

#include "Engine/Base/Event.h"
#include "Game/DrawScripts/Brushes/BrushWidthMode.h"
#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"

namespace quenrel {

class Camera;
class DrawnLine;
class InputRouter;
class IRealtimeMultiplayerService;

class ILineDrawer {
public:
    virtual ~ILineDrawer() = default;

    // A finished stroke, or the finished part of a very long one. Its scene object belongs to the receiver.
    Event<const std::shared_ptr<DrawnLine>&> LineDrawn;

    // The drawer keeps the settings object: SetLineWidth and SetLineColor write into it.
    virtual void ApplySettings(std::shared_ptr<LineRuntimeSettings> settings, int stepIndex) = 0;
    virtual void SetLineWidth(float value) = 0;
    virtual void SetLineColor(Color color) = 0;
    virtual void SetSortingOrder(int order) = 0;  // of the next strokes
    virtual void Activate() = 0;
    virtual void Deactivate() = 0;
    virtual void Shutdown() = 0;
};

class IInitializableLineDrawer : public virtual ILineDrawer {
public:
    virtual void Initialize(InputRouter* inputRouter, Camera* camera) = 0;
};

class IRealtimeLineDrawer : public virtual ILineDrawer {
public:
    virtual void Initialize(InputRouter* inputRouter, Camera* camera, IRealtimeMultiplayerService* realtimeService) = 0;
};

class IBrushWidthModeProvider {
public:
    virtual BrushWidthMode WidthMode() const = 0;
    virtual LineWidthUiConfig GetLineWidthUiConfig() const = 0;

protected:
    ~IBrushWidthModeProvider() = default;
};

class IStrokeActivityProvider {
public:
    virtual bool IsStrokeActive() const = 0;

protected:
    ~IStrokeActivityProvider() = default;
};

}  // namespace quenrel
