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

// The light that stands still, on the surfaces of the renderers that name its place in the list.
struct Lightmap
{
	std::shared_ptr<Texture> Color;
	// Where it comes from, for those who want to know. Nothing is drawn with it.
	std::shared_ptr<Texture> Direction;
	// The colour's alpha tells how much of the sun reaches the place.
	bool HasSun = false;

	static void Describe(RecordDescription<Lightmap>& outRecord);
};

// A room with the picture that its shiny surfaces mirror, taken from one point in it.
struct ReflectionProbe
{
	Vector3 Min;
	Vector3 Max;
	Vector3 Eye;
	std::shared_ptr<Texture> Panorama;

	static void Describe(RecordDescription<ReflectionProbe>& outRecord);
};

// The light of a scene that was worked out beforehand, without the sun's direct light: a file data/PATH.light,
//
//     <Light>
//         <Lightmaps><Item Color="Lightmaps/Bank0"/></Lightmaps>
//         <Probes><Item Origin="0 1 0" Step="2 2 2" Counts="2 1 1" Values="27 numbers for each probe"/></Probes>
//         <Rooms><Item Min="0 0 0" Max="8 6 8" Eye="4 2 4" Panorama="Lightmaps/BankHall"/></Rooms>
//     </Light>
//
// or put together at run time. Where nothing is drawn it stays empty and its file unread. Copies change on their own.
class BakedLight
{
public:
	// What programs have room for.
	static constexpr std::size_t MAX_REFLECTION_PROBES = 16;

	static std::shared_ptr<BakedLight> LoadResource(const std::string& inPath);

	const std::vector<Lightmap>& Lightmaps() const;
	void SetLightmaps(std::vector<Lightmap> inLightmaps);
	const LightProbes& Probes() const;
	void SetProbes(LightProbes inProbes);
	const std::vector<ReflectionProbe>& ReflectionProbes() const;
	// The smallest room around the point; -1 for none.
	int FindReflectionProbe(const Vector3& inPoint) const;

	// For the panoramas.
	mutable DeviceResource DeviceData;

private:
	void Read() const;

	mutable std::string m_File; // until it has been read
	mutable std::vector<Lightmap> m_Lightmaps;
	mutable LightProbes m_Probes;
	mutable std::vector<ReflectionProbe> m_ReflectionProbes;
};

} // namespace engine
