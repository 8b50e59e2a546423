// An empty page to scribble on: the game's ink without the game around it, to hold against other programs from outside.
#include <cstdio>

#include "Engine/Graphics/Material.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Drawers/DotCursorController.h"
#include "Game/DrawScripts/Drawers/LineMeshDrawer.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

using namespace quenrel;

int main() {
    try {
        FrameLoop loop(OpenWindow({.title = "Scribble", .width = 1024, .height = 768}));
        DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::High);
        auto& camera = Node::Create("Camera").Add<Camera>();
        camera.isMain = true;
        auto& router = Node::Create("Router").Add<InputRouter>();
        router.Construct();
        router.StartInput();
        auto& drawer = Node::Create("Drawer").Add<LineMeshDrawer>();
        Node::Create("DotCursor", &drawer.GetNode()).Add<DotCursorController>();
        drawer.Initialize(&router, &camera);
        const auto ink = std::make_shared<LineRuntimeSettings>();
        ink->lineMaterial = Material::Make(Shader::Ink);
        ink->lineColor = {0.1373f, 0.1686f, 0.4784f, 1};
        ink->lineWidth = 0.05f;
        drawer.ApplySettings(ink, 0);
        drawer.Activate();
        loop.Run();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
