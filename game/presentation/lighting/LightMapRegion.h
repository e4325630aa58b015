#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"
#include "game/presentation/lighting/LightProbes.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Light;
class Material;
class MeshRenderer;
class Texture;
} // namespace engine

namespace Lumora
{

// Applies alternative lightmaps to surfaces, and blends them. One per scene. Knows which shader can blend in place of
// an ordinary one.
class LightMapManipulator : public engine::Component
{
public:
	static constexpr int MAX_LIGHTMAP_VERSIONS = 5;

	struct LightMapTextures
	{
		int m_BlendingIndex = 0;                         // index among the blended versions
		std::shared_ptr<engine::Texture> m_LightMapFar;  // colour lightmap
		std::shared_ptr<engine::Texture> m_LightMapNear; // directional lightmap

		static void Describe(engine::RecordDescription<LightMapTextures>& outRecord);
	};

	// Renderers that share a lightmap, with that lightmap for each version.
	struct LightMapVersionInfo
	{
		std::vector<engine::Ref<engine::MeshRenderer>> m_MeshRenderers;
		std::vector<LightMapTextures> m_LightMapVersions;

		static void Describe(engine::RecordDescription<LightMapVersionInfo>& outRecord);
	};

	struct ShaderHolder
	{
		std::vector<std::string> m_SourceShaders;
		std::vector<std::string> m_LumoraShaders{MAX_LIGHTMAP_VERSIONS}; // by number of blended versions, from 1

		static void Describe(engine::RecordDescription<ShaderHolder>& outRecord);
	};

	// Copy of a material that can blend lightmaps.
	struct MaterialInfo
	{
		std::shared_ptr<engine::Material> m_NewMaterial;
		std::vector<LightMapTextures> m_LightMapVersions;
		std::string m_OldShader;
		std::string m_NewShader;
		bool m_SwitchedToNewShader = false;

		MaterialInfo(const std::string& inShader, const engine::Material& inSource,
		             std::vector<LightMapTextures> inVersions);
		void SwitchShader(bool inIsNew);
	};
	using MaterialInfos = std::vector<std::shared_ptr<MaterialInfo>>;
	using VersionInfos = std::vector<LightMapVersionInfo>;

	static MaterialInfos ReplaceMaterialsAndReturnNew(const LightMapVersionInfo& inInfo,
	                                                  const std::vector<std::size_t>& inBlendedVersions);
	// Returns an empty string if there is none.
	static std::string FindNewShaderFor(const engine::Material* inMaterial, std::size_t inVersions);
	static void SetVersion(std::size_t inVersion, const MaterialInfos& inMaterials, const VersionInfos& inVersions);
	static void SetWeight(std::size_t inVersion, float inWeight, const MaterialInfos& inMaterials,
	                      const VersionInfos& inVersions);

	void HandleCreated() override { m_THIS = this; }
	void HandleDestroyed() override { m_THIS = nullptr; }

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<ShaderHolder> m_Shaders;

	static inline LightMapManipulator* m_THIS = nullptr;
};

class LightMapManipulator_Wrapper final : public LightMapManipulator
{
};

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

// Blocks light while a level is baked. Invisible in the game.
class LightMapBlocker : public engine::Component
{
public:
	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	bool m_DrawGizmo = true;
};

class LightMapBlocker_Wrapper final : public LightMapBlocker
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	engine::Color m_Color;
};

// Overrides the lightmap resolution within its box.
class LightMapResolutionOverride : public engine::Component
{
public:
	bool HasRendererInside(const engine::MeshRenderer& inRenderer) const;

	static void Describe(engine::TypeDescription& outType);

private:
	float m_Resolution = 2.0f;
	float m_OverrideBackfaceTolerance = -1.0f;
	bool m_DrawGizmo = true;
};

class LightMapResolutionOverride_Wrapper final : public LightMapResolutionOverride
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	engine::Color m_Color{1.0f, 0.0f, 0.0f, 0.2f};
};

} // namespace Lumora
