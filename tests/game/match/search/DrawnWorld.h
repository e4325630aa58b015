#pragma once

#include "engine/render/Renderer.h"

// Copies of all rendered meshes as colliders, so that ray casts can find out what players see. Like rendering with
// back-face culling, rays hit only the front of a triangle. Models are only loaded if there is a window.
namespace DrawnWorld
{

constexpr int LAYER = 30;  // a layer that collides with nothing
constexpr int PROBES = 31; // layer of boxes that only test their visibility

enum class Glass
{
	Stops,
	LetsThrough
};

void Add(const engine::MeshRenderer& inRenderer, Glass inGlass);
// Adds all renderers that are active now.
void AddAll(Glass inGlass);

} // namespace DrawnWorld
