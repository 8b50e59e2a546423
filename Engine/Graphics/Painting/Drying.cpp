#include "Engine/Graphics/Painting/Drying.h"

#include "Engine/Graphics/Painting/Gpu.h"

namespace quenrel {

namespace {

constexpr const char* kDry = R"(
in vec2 at;
uniform sampler2D picture, grain;
uniform mat4 toPaper;  // from the sheet
uniform vec4 drying;   // tooth, granulation, opacity, shore
out vec4 result;

void main() {
    vec4 wet = texture(picture, at);
    vec2 place = (toPaper * vec4(at * 2.0 - 1.0, 0, 1)).xy;
    float height = texture(grain, place).a;
    // A dry stroke only touches the hills, more of them the stronger it is.
    float touched = smoothstep(-0.15, 0.15, height - 1.15 + 1.3 * wet.a);
    float strength = mix(wet.a, touched, drying.x);
    // A wet one runs: down from the hills, into pools, and out to where it thins out.
    float hill = mix(height, texture(grain, place * 0.11).a, 0.7);
    float shore = smoothstep(0.05, 0.3, wet.a) * (1.0 - smoothstep(0.3, 0.95, wet.a));
    strength *= drying.z * (1.0 - drying.y * hill) + drying.w * shore;
    result = wet / max(wet.a, 0.004) * min(strength, 1.0);
}
)";

}  // namespace

void Dry(GLuint sheet, const Mat4& placement, const Drying& drying, const Mat4& toClip) {
    const GLuint program = Gpu::Use(kDry);
    const float repeats = 1 / drying.grainSize;
    const Mat4 toPaper = Mat4::Pose({}, {}, {repeats, repeats, 1}) * toClip.Inverse() * placement;
    glUniformMatrix4fv(glGetUniformLocation(program, "toClip"), 1, GL_FALSE, placement.columns.data());
    glUniformMatrix4fv(glGetUniformLocation(program, "toPaper"), 1, GL_FALSE, toPaper.columns.data());
    glUniform4f(glGetUniformLocation(program, "drying"), drying.tooth, drying.granulation, drying.opacity,
                drying.shore);
    glUniform1i(glGetUniformLocation(program, "grain"), 1);
    Gpu::UseSecond(drying.grain);
    Gpu::DrawAll(sheet, true);
}

}  // namespace quenrel
