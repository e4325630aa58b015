#pragma once

#include "engine/core/Component.h"
#include "engine/render/BakedLight.h"
#include "game/presentation/lighting/LightProbes.h"
#include "game/presentation/quality/LODDefs.h"

#include <memory>
#include <string>

namespace Lumora
{

// Baked lighting of a scene for one quality level: lightmaps and light probes. Stored as PATH.lightmaps in a bundle,
// beside its textures.
struct SurfaceNormalLightmapData
{
	std::vector<std::shared_ptr<engine::Texture>> m_ColorLightmaps;
	std::vector<std::shared_ptr<engine::Texture>> m_SurfaceNormalLightmaps;
	LightProbeManipulator::LightProbeInfoVersions::Version m_Probes;

	static std::shared_ptr<SurfaceNormalLightmapData> LoadResource(const std::string& inPath);
};

// Switches a scene to cheaper lightmaps and light probes at lower effect quality, and back to its own at the highest.
// Each lower level is one bundle, Bundles/lightmapdata/NAME.LEVEL; tools/art/make-lightmap-levels writes them.
class LightMapSwitcher : public engine::Component
{
public:
	void OnEffectLODChanged(LODDefs::LOD inLOD);

	void HandleStarted() override;

	static void FreeAssets();

	static void Describe(engine::TypeDescription& outType);

protected:
	virtual void SwitchToQuality(LODDefs::LOD inLOD);
	virtual void SwitchToUltra();

	std::string m_Path;

private:
	using Lightmaps = std::vector<engine::Lightmap>;
	using Probes = std::vector<engine::LightProbe>;

	void LoadLowLightmaps(const std::string& inName, LODDefs::LOD inLOD);
	static std::shared_ptr<SurfaceNormalLightmapData> LoadAsset(const std::string& inPath, LODDefs::LOD inLOD);
	static Lightmaps FinishLoading(const std::string& inName, Probes& outProbes, SurfaceNormalLightmapData& inData);
	static void Show(const Lightmaps& inLightmaps, const Probes& inProbes);

	Lightmaps m_OldLightmapData; // of the scene itself
	Lightmaps m_NewLightmapData;
	Probes m_NewProbes;
	Probes m_OldProbes;
};

class LightMapSwitcher_Wrapper final : public LightMapSwitcher
{
};

} // namespace Lumora
