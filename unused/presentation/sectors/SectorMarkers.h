#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <vector>

namespace engine
{
class Renderer;
}

class Sector;

// Settings in a scene for a tool that generates its sectors: which objects belong to which sector. The game's own tools
// don't read them.

// Refers to an object elsewhere in the hierarchy that belongs to the same sector.
class PointerToSceneObject final : public engine::Component
{
public:
	engine::Ref<engine::SceneObject> m_Pointer;

	static void Describe(engine::TypeDescription& outType);
};

// The objects in this box belong to several sectors.
class SharedBox : public engine::Component
{
public:
	std::vector<engine::Ref<Sector>> m_SharedForSectors;
	std::vector<engine::Ref<engine::Renderer>> m_MeshRenderers;
	bool m_ExclusiveForListedSectors = true;
	bool m_DrawGizmo = true;

	static void Describe(engine::TypeDescription& outType);
};

class SharedBox_Wrapper final : public SharedBox
{
public:
	engine::Color m_Color{1.0f, 0.0f, 0.0f, 0.7f};

	static void Describe(engine::TypeDescription& outType);
};
