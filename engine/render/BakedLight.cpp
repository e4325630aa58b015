#include "engine/render/BakedLight.h"

#include "engine/core/DataFile.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Texture.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <system_error>

namespace engine
{

namespace
{

struct ProbeNumbers
{
	std::vector<LightProbe> Probes;
};

// The coefficients of all probes, separated by whitespace.
void ReadValue(const ValueSource& inSource, ProbeNumbers& outValue)
{
	constexpr std::size_t IN_PROBE = LightProbe::COLORS * LightProbe::COEFFICIENTS;
	const std::string text = inSource.Text();
	const char* const end = text.data() + text.size();
	std::size_t count = 0;
	for (const char* place = text.data(); place != end;)
	{
		if (std::isspace(static_cast<unsigned char>(*place)) != 0)
		{
			++place;
			continue;
		}
		if (count % IN_PROBE == 0)
		{
			outValue.Probes.emplace_back();
		}
		auto& color = outValue.Probes.back().Coefficients[count % IN_PROBE / LightProbe::COEFFICIENTS];
		float& factor = color[count % LightProbe::COEFFICIENTS];
		const auto [next, error] = std::from_chars(place, end, factor);
		if (error != std::errc() || !std::isfinite(factor))
		{
			inSource.Fail("'" + std::string(place, std::min<std::ptrdiff_t>(end - place, 12)) + "' is not a number");
		}
		place = next;
		++count;
	}
	if (count % IN_PROBE != 0)
	{
		inSource.Fail(std::to_string(count) + " numbers are not a multiple of " + std::to_string(IN_PROBE) +
		              " for each probe");
	}
}

struct GridRecord
{
	Vector3 Origin;
	Vector3 Step{1.0f, 1.0f, 1.0f};
	Vector3 Counts;
	ProbeNumbers Values;

	LightProbeGrid Shape() const
	{
		const auto count = [](float inNumber) { return static_cast<int>(std::clamp(inNumber, 0.0f, 1000.0f)); };
		return {Origin, Step, {count(Counts.X), count(Counts.Y), count(Counts.Z)}};
	}

	static void Describe(RecordDescription<GridRecord>& outRecord)
	{
		outRecord.Field("Origin", &GridRecord::Origin);
		outRecord.Field("Step", &GridRecord::Step);
		outRecord.Field("Counts", &GridRecord::Counts);
		outRecord.Field("Values", &GridRecord::Values);
	}
};

// Marks the textures as lightmaps. Every lightmap passes through here.
std::vector<Lightmap> Marked(std::vector<Lightmap> inLightmaps)
{
	for (const Lightmap& lightmap : inLightmaps)
	{
		for (const std::shared_ptr<Texture>& picture : {lightmap.Color, lightmap.Direction})
		{
			if (picture != nullptr)
			{
				picture->SetForLightmap();
			}
		}
	}
	return inLightmaps;
}

} // namespace

void Lightmap::Describe(RecordDescription<Lightmap>& outRecord)
{
	outRecord.Field("Color", &Lightmap::Color);
	outRecord.Field("Direction", &Lightmap::Direction);
	outRecord.Field("HasSun", &Lightmap::HasSun);
}

void ReflectionProbe::Describe(RecordDescription<ReflectionProbe>& outRecord)
{
	outRecord.Field("Min", &ReflectionProbe::Min);
	outRecord.Field("Max", &ReflectionProbe::Max);
	outRecord.Field("Eye", &ReflectionProbe::Eye);
	outRecord.Field("Panorama", &ReflectionProbe::Panorama);
}

namespace
{

struct LightFile
{
	std::vector<Lightmap> Lightmaps;
	std::vector<GridRecord> Probes;
	std::vector<ReflectionProbe> ReflectionProbes;

	static void Describe(RecordDescription<LightFile>& outRecord)
	{
		outRecord.Field("Lightmaps", &LightFile::Lightmaps);
		outRecord.Field("Probes", &LightFile::Probes);
		outRecord.Field("Rooms", &LightFile::ReflectionProbes);
	}
};

// Returns an error message, or an empty string if the file is valid.
std::string FindFault(const LightFile& inFile)
{
	for (const GridRecord& grid : inFile.Probes)
	{
		if (grid.Values.Probes.empty() || grid.Values.Probes.size() != grid.Shape().ProbeCount() ||
		    std::min({grid.Step.X, grid.Step.Y, grid.Step.Z}) <= 0.0f)
		{
			return "a grid has " + std::to_string(grid.Values.Probes.size()) + " probes for " +
			       std::to_string(grid.Shape().ProbeCount()) + " grid points, or a step of 0";
		}
	}
	if (std::any_of(inFile.Lightmaps.begin(), inFile.Lightmaps.end(),
	                [](const Lightmap& inLightmap) { return inLightmap.Color == nullptr; }) ||
	    std::any_of(inFile.ReflectionProbes.begin(), inFile.ReflectionProbes.end(),
	                [](const ReflectionProbe& inProbe) { return inProbe.Panorama == nullptr; }))
	{
		return "a lightmap or reflection probe has no texture";
	}
	return inFile.ReflectionProbes.size() > BakedLight::MAX_REFLECTION_PROBES ? "there are too many reflection probes"
	                                                                          : "";
}

} // namespace

std::shared_ptr<BakedLight> BakedLight::LoadResource(const std::string& inPath)
{
	const std::optional<std::string> file = Resources::FindFile(inPath, {".light"});
	if (!file)
	{
		return nullptr;
	}
	auto light = std::make_shared<BakedLight>();
	light->m_File = *file;
	return light;
}

void BakedLight::Read() const
{
	if (m_File.empty() || DrawDevice::Current() == nullptr)
	{
		return;
	}
	const std::string name = std::exchange(m_File, {});
	LightFile file;
	if (!DataFile::Read(name, file))
	{
		return;
	}
	if (const std::string fault = FindFault(file); !fault.empty())
	{
		Log::Error(name + ": " + fault);
		return;
	}
	for (const GridRecord& grid : file.Probes)
	{
		m_Probes.AddGrid(grid.Shape(), grid.Values.Probes);
	}
	m_Lightmaps = Marked(std::move(file.Lightmaps));
	m_ReflectionProbes = std::move(file.ReflectionProbes);
}

const std::vector<Lightmap>& BakedLight::Lightmaps() const
{
	Read();
	return m_Lightmaps;
}

void BakedLight::SetLightmaps(std::vector<Lightmap> inLightmaps)
{
	Read();
	m_Lightmaps = Marked(std::move(inLightmaps));
}

const LightProbes& BakedLight::Probes() const
{
	Read();
	return m_Probes;
}

void BakedLight::SetProbes(LightProbes inProbes)
{
	Read();
	m_Probes = std::move(inProbes);
}

const std::vector<ReflectionProbe>& BakedLight::ReflectionProbes() const
{
	Read();
	return m_ReflectionProbes;
}

int BakedLight::FindReflectionProbe(const Vector3& inPoint) const
{
	int found = -1;
	float smallest = 0.0f;
	for (std::size_t i = 0; i < ReflectionProbes().size(); ++i)
	{
		const ReflectionProbe& probe = m_ReflectionProbes[i];
		const Vector3 in = inPoint - probe.Min;
		const Vector3 left = probe.Max - inPoint;
		const Vector3 size = probe.Max - probe.Min;
		const float space = size.X * size.Y * size.Z;
		if (std::min({in.X, in.Y, in.Z, left.X, left.Y, left.Z}) >= 0.0f && (found < 0 || space < smallest))
		{
			found = static_cast<int>(i);
			smallest = space;
		}
	}
	return found;
}

} // namespace engine
