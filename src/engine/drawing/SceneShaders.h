#pragma once

namespace Engine::SceneShaders {

/// The constants of a view, shared by the programs for surfaces and for the sky, in the order of
/// SceneRenderer::ViewConstants.
///
/// Reading them for each pixel is slow on a software renderer: ten of them cost as much as a texture look-up.
/// Vertex shaders therefore use them, and fragment shaders do without them wherever that looks the same.
inline constexpr const char* View = R"(
layout(std140) uniform View {
    mat4 worldToClip;
    mat4 worldToShadow;
    mat4 clipToWorld;
    vec4 eye;
    vec4 toSun;
    vec4 sunColour;    // w: strength of the shadows
    vec4 skyLight;
    vec4 groundLight;  // w: how far points are moved off their surface before the shadow test
    vec4 zenith;       // w: how visible the clouds are
    vec4 horizon;
    vec4 ground;
    vec4 fog;          // w: density, squared
    vec4 grade[3];     // rows for red, green and blue; see Grader
};
)";

/// For fragment shaders. Must come after View.
inline constexpr const char* Grading = R"(
vec3 Grade(vec3 colour) {
#ifdef GRADED
    vec4 c = vec4(colour, 1.0);
    colour = vec3(dot(grade[0], c), dot(grade[1], c), dot(grade[2], c));
#endif
    return colour;
}
)";

/// The light on a surface with a given normal: the part that remains in the shadow, and the rest.
inline constexpr const char* Light = R"(
vec3 SunLight(vec3 n) { return sunColour.rgb * max(dot(n, toSun.xyz), 0.0); }
vec3 LightInShadow(vec3 n) {
    return mix(groundLight.rgb, skyLight.rgb, n.y * 0.5 + 0.5) + SunLight(n) * (1.0 - sunColour.w);
}
vec3 LightLostInShadow(vec3 n) { return SunLight(n) * sunColour.w; }
)";

/// Light is computed in linear space. Squares and square roots replace the exact sRGB curves: they look
/// almost the same and cost little on a software renderer.
inline constexpr const char* SurfaceVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 colour;
uniform vec4 tint;
out vec2 pixelUv;
out vec4 pixelColour;
out vec3 pixelFog;
#ifdef LIT
out vec3 pixelShadow;
#endif
#ifdef LIT_PER_VERTEX
out vec3 pixelSun;
#elif !defined(UNLIT)
out vec3 pixelNormal;
#endif
#ifdef NEEDS_EYE
out vec3 pixelToEye;
#endif
void main() {
    vec4 x, y, z;
    ReadPose(x, y, z);
    vec4 p = vec4(position, 1.0);
    vec4 world = vec4(dot(x, p), dot(y, p), dot(z, p), 1.0);
    gl_Position = worldToClip * world;
    pixelUv = uv;
    pixelColour = colour * tint;
#ifndef UNLIT
    vec3 n = normalize(vec3(dot(x.xyz, normal.xyz), dot(y.xyz, normal.xyz), dot(z.xyz, normal.xyz)));
#endif
#ifdef LIT
    pixelColour.rgb *= pixelColour.rgb;
    pixelShadow = (worldToShadow * vec4(world.xyz + n * groundLight.w, 1.0)).xyz;
#endif

    float clear = exp2(-fog.w * gl_Position.w * gl_Position.w);
#if defined(ADDITIVE) || defined(MULTIPLY)
    pixelColour.a *= clear;
#elif defined(LIT)
    pixelColour.rgb *= clear;
    pixelFog = fog.rgb * (1.0 - clear);
#elif !defined(RIM)
    pixelColour.rgb *= clear;
    pixelFog = sqrt(fog.rgb) * (1.0 - clear);
#endif

#ifdef LIT_PER_VERTEX
    pixelSun = pixelColour.rgb * LightLostInShadow(n);
    pixelColour.rgb *= LightInShadow(n);
#elif !defined(UNLIT)
    pixelNormal = n;
#endif
#ifdef NEEDS_EYE
    pixelToEye = eye.xyz - world.xyz;
#endif
})";

inline constexpr const char* SurfaceFragment = R"(
uniform sampler2D picture;
in vec2 pixelUv;
in vec4 pixelColour;
in vec3 pixelFog;
#ifdef LIT
uniform sampler2DShadow shadows;
in vec3 pixelShadow;
#endif
#ifdef LIT_PER_VERTEX
in vec3 pixelSun;
#elif !defined(UNLIT)
in vec3 pixelNormal;
#endif
#ifdef NEEDS_EYE
uniform float gloss;
in vec3 pixelToEye;
#endif
out vec4 result;

void main() {
    vec4 colour = texture(picture, pixelUv, -0.7);
#ifdef HOLES
    if (colour.a < 0.5) discard;
#endif

#ifdef LIT
    colour.rgb *= colour.rgb;
    float lit = 1.0;
#ifdef SHADOWS
    // Samples two or four corners of a rotated square; each sample blends four pixels of the map.
    const float a = SHADOW_PIXEL * 0.9, b = SHADOW_PIXEL * 0.4;
    lit = texture(shadows, pixelShadow + vec3(a, b, 0.0)) + texture(shadows, pixelShadow + vec3(-a, -b, 0.0));
#ifdef SOFTEST
    lit += texture(shadows, pixelShadow + vec3(-b, a, 0.0)) + texture(shadows, pixelShadow + vec3(b, -a, 0.0));
    lit *= 0.5;
#endif
    lit *= 0.5;
#endif
#endif

#ifdef LIT_PER_VERTEX
    colour *= vec4(pixelColour.rgb + pixelSun * lit, pixelColour.a);
#else
    colour *= pixelColour;
#ifndef UNLIT
    vec3 n = normalize(pixelNormal);
#ifdef TWO_SIDED
    if (!gl_FrontFacing) n = -n;
#endif
#endif
#ifdef LIT
    vec3 sun = LightLostInShadow(n) * lit;
    colour.rgb *= LightInShadow(n) + sun;
#endif
#ifdef GLOSSY
    vec3 toEye = normalize(pixelToEye);
    float shine = max(dot(n, normalize(toEye + toSun.xyz)), 0.0);
    shine *= shine; shine *= shine; shine *= shine; shine *= shine;
    float edge = 1.0 - max(dot(n, toEye), 0.0);
    vec3 mirrored = mix(groundLight.rgb, skyLight.rgb, smoothstep(-0.4, 0.4, reflect(-toEye, n).y));
    colour.rgb += gloss * (sun * shine + mirrored * (0.06 + 0.5 * edge * edge * edge));
#endif
#ifdef RIM
    float away = length(pixelToEye);
    float facing = abs(dot(n, pixelToEye / away));
    // Fade out near the viewer: players this close are easy to see, and from inside one, the colour would
    // fill the screen.
    colour.a *= (1.0 - facing * facing) * smoothstep(0.6, 1.6, away);
#endif
#endif

#if defined(LIT)
    colour.rgb = sqrt(colour.rgb + pixelFog);
#elif defined(MULTIPLY)
    colour.rgb = mix(vec3(1.0), colour.rgb, colour.a);
#elif !defined(ADDITIVE) && !defined(RIM)
    colour.rgb += pixelFog;
#endif
#ifndef MULTIPLY
    colour.rgb = Grade(colour.rgb);
#endif
    result = colour;
})";

/// One triangle that covers the whole image, at the farthest depth.
inline constexpr const char* FullScreenVertex = R"(
void main() {
    gl_Position = vec4(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0, 1.0, 1.0);
})";

inline constexpr const char* SkyVertex = R"(
out vec3 viewRay;
void main() {
    vec4 corner = vec4(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0, 1.0, 1.0);
    vec4 far = clipToWorld * corner;
    viewRay = far.xyz / far.w - eye.xyz;
    gl_Position = corner;
})";

inline constexpr const char* SkyFragment = R"(
uniform sampler2D clouds;
in vec3 viewRay;
out vec4 result;
void main() {
    vec3 direction = normalize(viewRay);
    float up = direction.y;
    vec3 colour = mix(horizon.rgb, zenith.rgb, 1.0 - exp2(-5.0 * max(up, 0.0)));
    colour = mix(colour, ground.rgb, smoothstep(0.0, 0.12, -up));
    float sun = max(dot(direction, toSun.xyz), 0.0);
    float glow = sun * sun; glow *= glow; glow *= glow;
    vec4 cloud = texture(clouds, direction.xz / (max(up, 0.0) + 0.16) * 0.24);
    colour = mix(colour, cloud.rgb * cloud.rgb, cloud.a * zenith.w * 0.85 * smoothstep(0.02, 0.3, up));
    colour += sunColour.rgb * (0.12 * glow + 4.0 * smoothstep(0.9994, 0.9998, sun));
    result = vec4(Grade(sqrt(colour)), 1.0);
})";

/// With GRADED, colours are replaced using a colour cube.
inline constexpr const char* GradingFragment = R"(
uniform sampler2D picture;
out vec4 result;
#ifdef GRADED
uniform mediump sampler3D cube;
uniform vec2 scale;
#endif
void main() {
    result = vec4(texelFetch(picture, ivec2(gl_FragCoord.xy), 0).rgb, 1.0);
#ifdef GRADED
    result.rgb = texture(cube, result.rgb * scale.x + scale.y).rgb;
#endif
})";

}  // namespace Engine::SceneShaders
