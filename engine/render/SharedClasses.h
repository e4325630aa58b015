#pragma once

#include "engine/core/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/render/CanvasDrawing.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/RenderSettings.h"
#include "engine/render/Texture.h"

namespace engine
{

template <class... Classes>
constexpr std::size_t MixSizes()
{
	std::size_t mix = 17;
	((mix = mix * 1000003 + sizeof(Classes)), ...);
	return mix;
}

// The program and the window's library are two files. One of them from another build would write over what lies behind
// the other's objects.
constexpr std::size_t SHARED_CLASSES =
    MixSizes<SceneObject, Component, Camera, CanvasDrawing, Light, Material, Mesh, SkinnedRenderer, ParticleSystem,
             RenderQuality, RenderSettings, Texture>();

} // namespace engine
