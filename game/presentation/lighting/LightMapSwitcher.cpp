/*
 * Replaces the scene's baked lightmaps and light probes when the effect quality changes.
 * HandleStarted saves the set that came with the scene, which serves as the Ultra level, and
 * subscribes to quality changes. For other levels, LoadLowLightmaps opens a bundle, FinishLoading
 * fits its content to the scene's lightmap slots, and Show installs the result. Returning to Ultra
 * shows the saved set again. Loading errors are logged, and the lighting stays as it was.
 */
#include "game/presentation/lighting/LightMapSwitcher.h"

#include "engine/core/AssetBundle.h"
#include "engine/core/DataFile.h"
#include "engine/core/Log.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/RenderSettings.h"
#include "engine/render/Texture.h"
#include "game/presentation/quality/LODManager.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

namespace Lumora
{

namespace
{

const engine::Registration<LightMapSwitcher_Wrapper> LIGHTMAP_SWITCHER_REGISTRATION("LightMapSwitcher_Wrapper");

std::string Lower(std::string inText)
{
	// The letter is taken as unsigned char because std::tolower has undefined behaviour for
	// negative values other than EOF.
	std::transform(inText.begin(), inText.end(), inText.begin(),
	               [](unsigned char inLetter) { return static_cast<char>(std::tolower(inLetter)); });
	return inText;
}

// Content of a .lightmaps file: names of pictures in the same folder, and the probes that go with
// them.
struct LightmapDataFile
{
	std::vector<std::string> m_ColorLightmaps;
	std::vector<std::string> m_SurfaceNormalLightmaps;
	LightProbeManipulator::LightProbeInfoVersions::Version m_Probes;

	static void Describe(engine::RecordDescription<LightmapDataFile>& outRecord)
	{
		outRecord.Field("m_ColorLightmaps", &LightmapDataFile::m_ColorLightmaps);
		outRecord.Field("m_SurfaceNormalLightmaps", &LightmapDataFile::m_SurfaceNormalLightmaps);
		outRecord.Field("m_Probes", &LightmapDataFile::m_Probes);
	}
};

std::vector<std::shared_ptr<engine::Texture>> LoadPictures(const std::string& inFolder,
                                                           const std::vector<std::string>& inNames)
{
	std::vector<std::shared_ptr<engine::Texture>> pictures;
	for (const std::string& name : inNames)
	{
		pictures.push_back(engine::Resources::Load<engine::Texture>(inFolder + name));
		if (pictures.back() == nullptr)
		{
			// Throws rather than leaving a gap, because the position in the list is the lightmap
			// slot. SwitchToQuality catches the error.
			throw std::runtime_error("the lightmap " + name + " is missing");
		}
	}
	return pictures;
}

} // namespace

std::shared_ptr<SurfaceNormalLightmapData> SurfaceNormalLightmapData::LoadResource(const std::string& inPath)
{
	const std::shared_ptr<LightmapDataFile> file = engine::DataFile::Load<LightmapDataFile>(inPath, ".lightmaps");
	if (file == nullptr)
	{
		return nullptr;
	}
	// Keeps the final slash: levels/town gives levels/. For a path without a slash, rfind returns
	// npos, adding 1 wraps to 0, and the folder is empty.
	const std::string folder = inPath.substr(0, inPath.rfind('/') + 1);
	auto data = std::make_shared<SurfaceNormalLightmapData>();
	data->m_ColorLightmaps = LoadPictures(folder, file->m_ColorLightmaps);
	data->m_SurfaceNormalLightmaps = LoadPictures(folder, file->m_SurfaceNormalLightmaps);
	data->m_Probes = std::move(file->m_Probes);
	return data;
}

void LightMapSwitcher::HandleStarted()
{
	const std::shared_ptr<engine::BakedLight>& baked = engine::RenderSettings::Current().Baked;
	// Servers don't render.
	if (baked == nullptr || engine::DrawDevice::Current() == nullptr)
	{
		return;
	}
	// Must be saved before the first switch below, which overwrites the scene's baked data.
	m_OldLightmapData = baked->Lightmaps();
	m_OldProbes = baked->Probes().Probes();
	if (LODManager* manager = LODManager::Instance())
	{
		manager->OnEffectLODChanged.Add(this, &LightMapSwitcher::OnEffectLODChanged);
	}
	// The scene starts with its Ultra lighting, so a change is needed only at another level.
	if (LODManager::CurrentEffectLOD() != LODDefs::LOD::Ultra)
	{
		OnEffectLODChanged(LODManager::CurrentEffectLOD());
	}
}

void LightMapSwitcher::OnEffectLODChanged(LODDefs::LOD inLOD)
{
	inLOD == LODDefs::LOD::Ultra ? SwitchToUltra() : SwitchToQuality(inLOD);
}

void LightMapSwitcher::SwitchToQuality(LODDefs::LOD inLOD)
{
	// Errors thrown while loading end here. Show comes after the steps that report bad data, so
	// the present lighting is still complete.
	try
	{
		LoadLowLightmaps(Lower(m_Path), inLOD);
	}
	catch (const std::exception& error)
	{
		engine::Log::Error("Can't switch the lightmaps of " + m_Path + ": " + error.what());
	}
}

void LightMapSwitcher::LoadLowLightmaps(const std::string& inName, LODDefs::LOD inLOD)
{
	// The bundle is named after the path and the quality level, both in lower case. With m_Path
	// Town, the name is town, a dot and the level's name.
	const std::shared_ptr<SurfaceNormalLightmapData> data =
	    LoadAsset(engine::Resources::DataFolder() + "/Bundles/lightmapdata/" + inName, inLOD);
	if (data == nullptr)
	{
		engine::Log::Error("Failed to load Low Light Maps! " + inName);
		return;
	}
	Probes probes;
	Lightmaps lightmaps = FinishLoading(inName, probes, *data);
	// The members are replaced after FinishLoading has succeeded, so an exception there leaves
	// them unchanged.
	m_NewLightmapData = std::move(lightmaps);
	m_NewProbes = std::move(probes);
	Show(m_NewLightmapData, m_NewProbes);
	FreeAssets();
}

std::shared_ptr<SurfaceNormalLightmapData> LightMapSwitcher::LoadAsset(const std::string& inPath, LODDefs::LOD inLOD)
{
	const std::shared_ptr<engine::AssetBundle> bundle =
	    engine::AssetBundle::Open(inPath + "." + Lower(std::string(engine::EnumName(inLOD))));
	return bundle != nullptr ? bundle->LoadFirst<SurfaceNormalLightmapData>() : nullptr;
}

// Builds one lightmap for each slot the scene has now. The scene must have baked light, which
// HandleStarted checks before it subscribes.
LightMapSwitcher::Lightmaps LightMapSwitcher::FinishLoading(const std::string& inName, Probes& outProbes,
                                                            SurfaceNormalLightmapData& inData)
{
	const Lightmaps& present = engine::RenderSettings::Current().Baked->Lightmaps();
	// Renderers refer to lightmaps by index, so too few would leave some without one. With 4
	// slots, a file with 3 is refused, and of a file with 5 the first 4 are used.
	if (inData.m_ColorLightmaps.size() < present.size())
	{
		throw std::runtime_error(inName + " has " + std::to_string(inData.m_ColorLightmaps.size()) +
		                         " lightmaps, the scene needs " + std::to_string(present.size()));
	}
	Lightmaps lightmaps(present.size());
	for (std::size_t i = 0; i < lightmaps.size(); ++i)
	{
		lightmaps[i].Color = inData.m_ColorLightmaps[i];
		// Direction maps are optional, and a slot without one gets null.
		lightmaps[i].Direction =
		    i < inData.m_SurfaceNormalLightmaps.size() ? inData.m_SurfaceNormalLightmaps[i] : nullptr;
		// The data file has no such flag, so it is carried over from the lightmap now in that
		// slot.
		lightmaps[i].HasSun = present[i].HasSun;
	}
	// The conversion must come before the probes are copied out, and it changes inData.
	inData.m_Probes.CopySerializedSHtoEngineSH(1.0f);
	outProbes = inData.m_Probes.SphericalHarmonics;
	return lightmaps;
}

void LightMapSwitcher::SwitchToUltra()
{
	// Drops the references to the lower-quality set, so that FreeAssets, called after Show has
	// replaced it in the scene, can unload it.
	m_NewLightmapData.clear();
	m_NewProbes.clear();
	Show(m_OldLightmapData, m_OldProbes);
	FreeAssets();
}

void LightMapSwitcher::Show(const Lightmaps& inLightmaps, const Probes& inProbes)
{
	if (engine::BakedLight* baked = engine::RenderSettings::ChangeBaked())
	{
		baked->SetLightmaps(inLightmaps);
		// Edits a copy of the probe object and puts it back, so that only its list of probes is
		// replaced.
		engine::LightProbes probes = baked->Probes();
		probes.SetProbes(inProbes);
		baked->SetProbes(std::move(probes));
	}
}

void LightMapSwitcher::FreeAssets()
{
	engine::Resources::UnloadUnused();
}

void LightMapSwitcher::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Path", &LightMapSwitcher::m_Path);
}

} // namespace Lumora
