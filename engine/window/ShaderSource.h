#pragma once

#include <string_view>

namespace engine
{

// The programs' texts. Colours are reckoned in light and written as their square roots, close to what displays expect;
// the alpha of a finished picture tells how much a place glows.
namespace ShaderSource
{
// In front of every text, with the defined words between them.
extern const std::string_view VERSION;
extern const std::string_view HEAD;
// Meshes. The words that may be defined stand with `SurfaceFeature`.
extern const std::string_view SURFACE_VERTEX;
extern const std::string_view SURFACE_FRAGMENT;
// Particles, lines and trails.
extern const std::string_view BILLBOARD_VERTEX;
extern const std::string_view BILLBOARD_FRAGMENT;
extern const std::string_view SKY_VERTEX;
extern const std::string_view SKY_FRAGMENT;
// One triangle that covers the picture.
extern const std::string_view FULLSCREEN_VERTEX;
extern const std::string_view COPY_FRAGMENT;
extern const std::string_view BRIGHT_PASS_FRAGMENT; // the glowing parts, smaller
extern const std::string_view BLUR_FRAGMENT;
extern const std::string_view GRADE_FRAGMENT; // bloom, colours, corners
// Screens.
extern const std::string_view CANVAS_VERTEX;
extern const std::string_view CANVAS_FRAGMENT;
} // namespace ShaderSource

} // namespace engine
