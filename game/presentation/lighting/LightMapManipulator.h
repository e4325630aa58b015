#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Material;
class MeshRenderer;
class Texture;
template <class Record>
class RecordDescription;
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

} // namespace Lumora
