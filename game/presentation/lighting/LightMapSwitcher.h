#pragma once

#include "engine/core/Component.h"
#include "engine/render/BakedLight.h"
#include "game/presentation/lighting/LightProbes.h"
#include "game/presentation/quality/LODDefs.h"

#include <memory>
#include <string>

namespace Lumora
{

// A scene's baked light for one level of quality, stored as PATH.lightmaps in a bundle. Its pictures lie beside it.
struct SurfaceNormalLightmapData
{
	std::vector<std::shared_ptr<engine::Texture>> m_ColorLightmaps;
	std::vector<std::shared_ptr<engine::Texture>> m_SurfaceNormalLightmaps;
	LightProbeManipulator::LightProbeInfoVersions::Version m_Probes;

	static std::shared_ptr<SurfaceNormalLightmapData> LoadResource(const std::string& inPath);
};

// Gives a scene cheaper baked light at lower levels of effects, and its own again at the highest. Each lower level is
// one bundle, Bundles/lightmapdata/NAME.LEVEL; tools/art/make-lightmap-levels writes them.
class LightMapSwitcher : public engine::Component
{
public:
	void OnEffectLODChanged(LODDefs::LOD inLOD);

	void HandleStarted() override;
	void HandleDestroyed() override;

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

	Lightmaps m_OldLightmapData; // the scene's own
	Lightmaps m_NewLightmapData;
	Probes m_NewProbes;
	Probes m_OldProbes;
};

class LightMapSwitcher_Wrapper final : public LightMapSwitcher
{
};

} // namespace Lumora
