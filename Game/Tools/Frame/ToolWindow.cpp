#include "Game/Tools/Frame/ToolWindow.h"

#include <cstdio>
#include <thread>

#include "Engine/Platform/Robot.h"
#include "Engine/Scene/Template.h"

namespace quenrel {

ToolWindow::ToolWindow(CommandLine& line) {
    line.Option("size", _size, "of the window");
    line.Option("script", _script, "the robot plays this file off screen, in the words of ./robot --help");
    line.Option("shots", _shots, "where the robot's pictures go");
}

void ToolWindow::Open(const std::string& title) {
    int width = 0, height = 0;
    if (std::sscanf(_size.c_str(), "%dx%d", &width, &height) != 2 || width < 1 || height < 1) {
        throw ToolError(_size + " is not a size like 1280x720");
    }
    _loop.emplace(_script.empty() ? OpenWindow({"Quenrel: " + title, width, height}) : OpenOffscreen(width, height));
    _scene = &Node::Create("Tool");
    _scene->SetActive(false);
}

Node& ToolWindow::Make(const std::string& templateKey) {
    const TemplateRef screen = Template::Load(templateKey);
    if (!screen) throw ToolError("The screen " + templateKey + " is missing");
    return screen->Instantiate(_scene.Get());
}

INetwork& ToolWindow::Network() {
    if (!_network) _network = OpenNetwork();
    return *_network;
}

void ToolWindow::Run(const std::function<void()>& begin) {
    _scene->SetActive(true);
    if (begin) begin();
    _script.empty() ? _loop->Run() : PlayScript();
}

void ToolWindow::PlayScript() {
    Robot robot(*_loop);
    robot.shotFolder = _shots;
    // Time limits count on the game's clock, which mustn't run away from a real server.
    if (_network)
        robot.beforeStep = [] { std::this_thread::sleep_for(std::chrono::duration<double>(Robot::FrameSeconds)); };
    robot.Play(Files::Read(_script));
}

}  // namespace quenrel
