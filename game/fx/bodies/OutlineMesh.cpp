/*
 * Gives renderers their own material copies and controls a glow on single materials. The glow
 * needs both a shader keyword and an intensity: starting sets both, while stopping lowers the
 * intensity frame by frame and finally disables the keyword.
 */
#include "game/fx/bodies/OutlineMesh.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/core/scene/TimedObject.h"

#include <map>

namespace
{
constexpr const char* GLOW_KEYWORD = "INVULNERABILITY_ON";
constexpr float GLOW_FADE_TIME = 0.5f;

const engine::Registration<OutlineMesh> OUTLINE_MESH_REGISTRATION("OutlineMesh");
} // namespace

std::vector<std::shared_ptr<engine::Material>>
OutlineMesh::CreateNewSharedMaterials(const std::vector<engine::Renderer*>& inRenderers)
{
	// Keyed by the original, so two renderers with the same material get one copy, which is also
	// returned just once.
	std::map<const engine::Material*, std::shared_ptr<engine::Material>> copyOf;
	std::vector<std::shared_ptr<engine::Material>> copies;
	for (engine::Renderer* renderer : inRenderers)
	{
		std::vector<std::shared_ptr<engine::Material>> materials = renderer->SharedMaterials();
		for (std::shared_ptr<engine::Material>& material : materials)
		{
			// An empty slot stays empty, so the other materials keep their positions.
			if (material == nullptr)
			{
				continue;
			}
			std::shared_ptr<engine::Material>& copy = copyOf[material.get()];
			if (copy == nullptr)
			{
				copy = std::make_shared<engine::Material>(*material);
				copies.push_back(copy);
			}
			material = copy;
		}
		renderer->SetSharedMaterials(std::move(materials));
	}
	return copies;
}

void OutlineMesh::StartInvulnerability(engine::Material& outMaterial)
{
	// Needed on each start, because an earlier fade leaves the intensity close to 0.
	outMaterial.SetFloat("_EmmisionGlobalIntensity", 1.0f);
	outMaterial.EnableKeyword(GLOW_KEYWORD);
}

engine::Task OutlineMesh::StopInvulnerability(std::shared_ptr<engine::Material> inMaterial)
{
	const TimeManipulation::TimedObjectNotCompensate fade(GLOW_FADE_TIME);
	while (engine::Time::Now() < fade)
	{
		// Halfway through the fade, after 0.25 s, the intensity is 0.5. The task holds its own
		// shared pointer, so the material outlives the waits between frames.
		inMaterial->SetFloat("_EmmisionGlobalIntensity", 1.0f - fade.Normalized01());
		co_await engine::NextFrame();
	}
	StopInvulnerabilityImmediate(*inMaterial);
}

void OutlineMesh::StopInvulnerabilityImmediate(engine::Material& outMaterial)
{
	outMaterial.DisableKeyword(GLOW_KEYWORD);
}
