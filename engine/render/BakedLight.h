#pragma once

#include "engine/core/DeviceResource.h"
#include "engine/render/LightProbes.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{

class Texture;
template <class Record>
class RecordDescription;

// Baked light on static surfaces. Renderers refer to it by its index.
struct Lightmap
{
	std::shared_ptr<Texture> Color;
	// Directional lightmap. Rendering does not use it.
	std::shared_ptr<Texture> Direction;
	// Shadow mask: whether the colour's alpha is the fraction of sunlight that reaches the surface.
	bool HasSun = false;

	static void Describe(RecordDescription<Lightmap>& outRecord);
};

// Parallax-corrected reflection probe (environment map): a panorama taken at Eye, projected onto the box.
struct ReflectionProbe
{
	Vector3 Min;
	Vector3 Max;
	Vector3 Eye;
	std::shared_ptr<Texture> Panorama;

	static void Describe(RecordDescription<ReflectionProbe>& outRecord);
};

// Baked light of a scene, without the sun's direct light: lightmaps, light probes and reflection probes ("Rooms"). From
// a file data/PATH.light,
//
//     <Light>
//         <Lightmaps><Item Color="Lightmaps/Bank0"/></Lightmaps>
//         <Probes><Item Origin="0 1 0" Step="2 2 2" Counts="2 1 1" Values="27 numbers for each probe"/></Probes>
//         <Rooms><Item Min="0 0 0" Max="8 6 8" Eye="4 2 4" Panorama="Lightmaps/BankHall"/></Rooms>
//     </Light>
//
// or built at run time. Without a draw device it stays empty and its file is not read. Copies are independent.
class BakedLight
{
public:
	// Array size in the shaders.
	static constexpr std::size_t MAX_REFLECTION_PROBES = 16;

	static std::shared_ptr<BakedLight> LoadResource(const std::string& inPath);

	const std::vector<Lightmap>& Lightmaps() const;
	void SetLightmaps(std::vector<Lightmap> inLightmaps);
	const LightProbes& Probes() const;
	void SetProbes(LightProbes inProbes);
	const std::vector<ReflectionProbe>& ReflectionProbes() const;
	// Returns the smallest probe box around the point, or -1.
	int FindReflectionProbe(const Vector3& inPoint) const;

	// Texture of the panoramas.
	mutable DeviceResource DeviceData;

private:
	void Read() const;

	mutable std::string m_File; // empty once it has been read
	mutable std::vector<Lightmap> m_Lightmaps;
	mutable LightProbes m_Probes;
	mutable std::vector<ReflectionProbe> m_ReflectionProbes;
};

} // namespace engine
