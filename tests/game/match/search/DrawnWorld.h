#pragma once

#include "engine/render/Renderer.h"

// What is drawn of a scene once more, for rays: they meet the front of a triangle alone, as eyes do. Models are only
// read where there is a window.
namespace DrawnWorld
{

constexpr int LAYER = 30;  // a layer of its own, which stops nobody
constexpr int PROBES = 31; // the layer of boxes that only tell whether they are in view

enum class Glass
{
	Stops,
	LetsThrough
};

void Add(const engine::MeshRenderer& inRenderer, Glass inGlass);
// All that is switched on now.
void AddAll(Glass inGlass);

} // namespace DrawnWorld
