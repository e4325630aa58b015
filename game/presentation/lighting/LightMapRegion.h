#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"
#include "game/presentation/lighting/LightMapManipulator.h"
#include "game/presentation/lighting/LightProbes.h"

#include <vector>

namespace engine
{
class Light;
class MeshRenderer;
} // namespace engine

namespace Lumora
{

// Part of a level whose lighting was baked in several versions, for example with its lights on and off. Shows one of
// them, or blends those that are marked for it, and switches the lights and objects that belong to them.
class LightMapRegion : public engine::Component
{
public:
	enum class TextureSize
	{
		S_128 = 0,
		S_256 = 1,
		S_512 = 2,
		S_1024 = 3,
		S_2048 = 4,
		S_4096 = 5
	};
	enum class ScaleTextureSize
	{
		Full = 1,
		Half = 2,
		Quad = 4,
		Eight = 8
	};
	enum class TextureFormat
	{
		AutomaticCompressed = -1,
		AutomaticTruecolor = 5,
		Automatic16bit = 7
	};

	struct LightHolder
	{
		std::vector<engine::Ref<engine::Light>> m_Lights;
		std::vector<engine::Ref<engine::MeshRenderer>> m_Renderers;

		static void Describe(engine::RecordDescription<LightHolder>& outRecord);
	};
	struct LightMapVersionDefinition
	{
		bool m_WantBlendThis = false;
		std::vector<int> m_LightGroupCombination; // groups of lights that are on

		static void Describe(engine::RecordDescription<LightMapVersionDefinition>& outRecord);
	};

	// SetVersion and SetWeight do nothing before the region's HandleCreated.
	void SetVersion(int inVersion);
	void SetWeight(int inVersion, float inWeight);

	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	template <class Object>
	struct BlendingInfo
	{
		engine::Ref<Object> m_Object;
		float m_OriginalIntensity = 1.0f;
		bool m_Enabled = false; // in this version
	};
	using LightBlendingInfo = BlendingInfo<engine::Light>;
	using RendererBlendingInfo = BlendingInfo<engine::MeshRenderer>;

	template <class Object>
	std::vector<std::vector<BlendingInfo<Object>>>
	FindVersions(std::vector<engine::Ref<Object>> LightHolder::*inMember) const;

	// Settings for the tools that bake the versions.
	int m_LightMapGroup = 999;
	TextureSize m_TextureSize = TextureSize::S_512;
	ScaleTextureSize m_ColorTextureSize = ScaleTextureSize::Full;
	TextureFormat m_ColorTextureFormat = TextureFormat::AutomaticTruecolor;
	ScaleTextureSize m_ScaleTextureSize = ScaleTextureSize::Half;
	TextureFormat m_ScaleTextureFormat = TextureFormat::Automatic16bit;
	float m_Resolution = 1.0f;

	std::vector<LightHolder> m_LightGroups;
	std::vector<LightMapVersionDefinition> m_LightMapVersionDefinitions;
	LightMapManipulator::VersionInfos m_BuiltLightMapVersions; // at least one
	std::vector<LightProbeManipulator::LightProbeInfoVersions> m_BuiltLightProbeVersions;
	bool m_DrawGizmo = true;

	bool m_IsStarted = false;
	std::vector<std::vector<LightBlendingInfo>> m_LightVersions;
	std::vector<std::vector<RendererBlendingInfo>> m_RendererVersions;
	LightMapManipulator::MaterialInfos m_LumoraMaterials;
};

class LightMapRegion_Wrapper final : public LightMapRegion
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	engine::Color m_Color;
};

} // namespace Lumora
