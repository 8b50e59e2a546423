#include "Game/Tools/Frame/PaperFrame.h"

#include "Engine/Graphics/Camera.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

constexpr float kLine = 6, kPool = 10, kRadius = 44, kUneven = 1.18f;  // as on the cards beside it
constexpr float kReach = 4000;                                         // of the room: beyond every screen
constexpr float kFilledShare = 0.88f;
constexpr float kSmallestPicture = 2;  // a dot doesn't fill the paper

Rect Grown(const Rect& rect, float by) { return {rect.x - by, rect.y - by, rect.width + 2 * by, rect.height + 2 * by}; }

}  // namespace

void PaperFrame::Show(const Rect& picture, bool isNeon) {
    _picture = picture;
    if (Camera* camera = Camera::Main()) {
        camera->background = isNeon ? kBlack : kPaper;
        camera->glow = isNeon;
    }
}

void PaperFrame::OnLateUpdate() {
    Camera* camera = Camera::Main();
    const Rect pixels = Rectangle::Of(GetNode())->WorldRect();
    if (!camera || pixels.width <= 0 || pixels.height <= 0) return;
    const float unitsPerPixel = std::max(std::max(_picture.width, kSmallestPicture) / pixels.width,
                                         std::max(_picture.height, kSmallestPicture) / pixels.height) /
                                kFilledShare;
    camera->orthographicSize = unitsPerPixel * Screen::FittedHeight() / 2;
    const Vec2 middle = _picture.Center() + (Screen::Size() * 0.5f - pixels.Center()) * unitsPerPixel;
    const Vec3 place{middle.x, middle.y, camera->GetNode().LocalPosition().z};
    if (place != camera->GetNode().LocalPosition()) camera->GetNode().SetLocalPosition(place);
}

void PaperFrame::Fill(UiMesh& mesh, float) {
    const Rect area = Area(), opening = Grown(area, -kLine);
    mesh.AddFrame(Grown(area, kReach), {kRadius}, Grown(area, -kLine / 2), {kRadius - kLine / 2, kUneven}, room);
    mesh.AddFrame({area.x, area.y - kPool, area.width, area.height + kPool}, {kRadius, kUneven}, opening,
                  {kRadius - kLine, kUneven}, kInk, true);
}

float PaperFrame::Overhang() const { return kReach; }

}  // namespace quenrel
