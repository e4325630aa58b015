#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioOutput.h"
#include "engine/core/SceneObject.h"
#include "engine/input/InputSource.h"
#include "engine/render/BakedLight.h"
#include "engine/render/Camera.h"
#include "engine/render/CanvasGeometry.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Font.h"
#include "engine/render/Light.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/LodGroup.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/OcclusionPortal.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/Projector.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/RenderSettings.h"
#include "engine/render/Texture.h"
#include "engine/render/TrailRenderer.h"
#include "engine/render/Window.h"

namespace engine
{

template <class... Classes>
constexpr std::size_t MixSizes()
{
	std::size_t mix = 17;
	((mix = mix * 1000003 + sizeof(Classes)), ...);
	return mix;
}

// ABI check (binary compatibility): the program refuses a window library whose shared classes differ in size, as after
// a partial build. They would corrupt each other's objects.
constexpr std::size_t ABI_HASH =
    MixSizes<WindowOptions, AudioClip, AudioDevice, VoiceSettings, AudioOutput, InputSource, SceneObject, Component,
             Camera, CanvasGeometry, DrawDevice, DrawStatistics, Font, Light, BakedLight, LodGroup, Material, Mesh,
             MeshRenderer, SkinnedRenderer, LineRenderer, TrailRenderer, ParticleSystem, OcclusionPortal,
             PostProcessing, PostProcessingProfile, Projector, RenderQuality, RenderSettings, Texture>();

} // namespace engine
