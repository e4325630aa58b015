#pragma once

#include <string_view>

namespace engine
{

// GLSL source, for forward shading. Lighting is computed in linear space; the output is gamma-encoded (gamma correction
// with 2.0, close to sRGB). The final image's alpha is the bloom strength.
namespace ShaderSource
{
// Placed before every shader, with the #defines between them.
extern const std::string_view VERSION;
extern const std::string_view HEAD;
// Meshes. `SurfaceFeature` lists the macros that may be defined.
extern const std::string_view SURFACE_VERTEX;
extern const std::string_view SURFACE_FRAGMENT;
// Particles, lines and trails.
extern const std::string_view BILLBOARD_VERTEX;
extern const std::string_view BILLBOARD_FRAGMENT;
extern const std::string_view SKY_VERTEX;
extern const std::string_view SKY_FRAGMENT;
// One triangle that covers the image.
extern const std::string_view FULLSCREEN_VERTEX;
extern const std::string_view COPY_FRAGMENT;
extern const std::string_view OCCLUSION_FRAGMENT; // ambient occlusion, at half the resolution
extern const std::string_view SMOOTH_OCCLUSION_FRAGMENT;
extern const std::string_view BRIGHT_PASS_FRAGMENT; // bright areas for bloom, at lower resolution
extern const std::string_view BLUR_FRAGMENT;
extern const std::string_view GRADE_FRAGMENT; // bloom, colour grading, vignette
// User interface.
extern const std::string_view CANVAS_VERTEX;
extern const std::string_view CANVAS_FRAGMENT;
} // namespace ShaderSource

} // namespace engine
