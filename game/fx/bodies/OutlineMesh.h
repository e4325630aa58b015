#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"

#include <memory>
#include <vector>

namespace engine
{
class Material;
class Renderer;
} // namespace engine

// Lets a character be seen through walls by its friends.
class OutlineMesh : public engine::Component
{
public:
	// Whether the outline is shown.
	bool HandleOutline() const { return m_HandleOutline; }
	void SetHandleOutline(bool inIsShown) { m_HandleOutline = inIsShown; }

	// Gives the renderers copies of their materials, so that nobody else sees what is changed on them. Renderers that
	// shared a material share its copy. Returns the copies.
	static std::vector<std::shared_ptr<engine::Material>>
	CreateNewSharedMaterials(const std::vector<engine::Renderer*>& inRenderers);

	// STAND-IN: the outlines do not know their meshes yet, so nobody's body glows.
	void SetInvulnerability(bool /*inIsActive*/) {}
	// The glow of what cannot be hurt, on one material. Stopped, it fades.
	static void StartInvulnerability(engine::Material& outMaterial);
	static engine::Task StopInvulnerability(std::shared_ptr<engine::Material> inMaterial);
	static void StopInvulnerabilityImmediate(engine::Material& outMaterial);

private:
	bool m_HandleOutline = true;
};
