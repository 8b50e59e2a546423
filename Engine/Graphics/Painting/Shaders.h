// The texts of the programs that Gpu.cpp compiles. It puts the version before each, and a #define for every feature of
// the ink.
#pragma once

namespace quenrel {

// The rim's xy gives a direction, measured in pixels, and the vertex moves that way by
// length(rim.xy) pixels, so a rim of length 1 adds one pixel at every zoom. A zero rim has no
// direction and would divide by zero.
inline constexpr const char* kVertexShader = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec3 rim;
uniform mat4 toClip;
uniform vec2 pixel;   // in clip space
uniform vec4 tint;
uniform vec2 tiling;
out vec4 inkColor;
out vec2 inkUv;
out float inkSide;

void main() {
    gl_Position = vec4((toClip * vec4(position, 1)).xy, 0, 1);
#ifdef SMOOTH
    vec2 way = (mat2(toClip) * rim.xy) / pixel;
    float far = length(way);
    if (far > 0.0) gl_Position.xy += way / far * length(rim.xy) * pixel;
    inkSide = rim.z;
#else
    inkSide = 0.0;
#endif
#ifndef ONE_COLOR
    inkColor = color * tint;
    inkColor.rgb *= inkColor.a;
#endif
    inkUv = uv * tiling;
}
)";

// Neon light is added before the smooth edge, so that the edge fades it too. The ants mix towards
// result.aaa, which is white with alpha multiplied in. At the edge, a side of 0.9 that changes by
// 0.2 per pixel gives 0.1 / 0.2, half cover.
inline constexpr const char* kFragmentShader = R"(
in vec4 inkColor;
in vec2 inkUv;
in float inkSide;
uniform sampler2D picture;
uniform vec4 tint;
uniform float number;
uniform vec4 emission;
out vec4 result;

void main() {
#ifdef ONE_COLOR
    result = vec4(tint.rgb * tint.a, tint.a);
#else
    result = inkColor;
#endif
#ifdef TEXTURED
    vec4 seen = texture(picture, inkUv);
#ifdef VISIBILITY
    seen = mix(vec4(1), seen, number);
#endif
    result *= seen;
#endif
#ifdef ANTS
    result.rgb = mix(result.aaa, result.rgb, smoothstep(0.0, 0.15, abs(fract(inkUv.x + number) - 0.5) - 0.2));
#endif
#ifdef NEON
    // The middle of the line is the hottest.
    result.rgb += emission.rgb * result.a * smoothstep(0.1, 0.9, 1.0 - abs(inkSide));
#endif
#ifdef SMOOTH
    // How many pixels it is to the edge, measured by how quickly the side changes here.
    vec2 change = vec2(dFdx(inkSide), dFdy(inkSide));
    result *= clamp((1.0 - abs(inkSide)) * inversesqrt(max(dot(change, change), 1e-12)), 0.0, 1.0);
#endif
}
)";

// Needs no vertex data: gl_VertexID 0 to 3 gives the corners (0,0), (1,0), (0,1) and (1,1), in
// triangle strip order.
inline constexpr const char* kPictureVertexShader = R"(
uniform mat4 toClip;
out vec2 inkUv;
void main() {
    inkUv = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    gl_Position = vec4((toClip * vec4(inkUv * 2.0 - 1.0, 0, 1)).xy, 0, 1);
}
)";
inline constexpr const char* kPictureFragmentShader = R"(
in vec2 inkUv;
uniform sampler2D picture;
out vec4 result;
void main() { result = texture(picture, inkUv); }
)";

// With an identity toClip, vertices 0 to 2 land on (-1,-1), (3,-1) and (-1,3): one triangle over
// all of clip space.
inline constexpr const char* kWholeVertexShader = R"(
uniform mat4 toClip;
out vec2 at;
void main() {
    at = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = toClip * vec4(at * 2.0 - 1.0, 0, 1);
}
)";

}  // namespace quenrel
