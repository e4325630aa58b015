/*
 * Expands baked light probes from their stored floats, keeps an editable copy of the scene's
 * probes, and estimates a light direction from a probe. The copy is static, so all manipulators
 * share one set: it is read on creation, setters mark it dirty, and the late update writes it back
 * in one go. Direction lookups bypass the copy and read the current baked data.
 */
#include "game/presentation/lighting/LightProbes.h"

#include "engine/core/Fields.h"
#include "engine/render/BakedLight.h"
#include "engine/render/RenderSettings.h"

#include <algorithm>

namespace Lumora
{

namespace
{
const engine::Registration<LightProbeManipulator_Wrapper>
    LIGHT_PROBE_MANIPULATOR_REGISTRATION("LightProbeManipulator_Wrapper");

// Treats missing baked lighting and an empty probe set alike, so callers need only one null check.
// The result points into the baked data and isn't a copy.
const engine::LightProbes* ScenesProbes()
{
	const std::shared_ptr<engine::BakedLight>& baked = engine::RenderSettings::Current().Baked;
	return baked != nullptr && !baked->Probes().IsEmpty() ? &baked->Probes() : nullptr;
}
} // namespace

// --- Stored format ---

void LightProbeManipulator::LightProbeInfoVersions::Version::CopySerializedSHtoEngineSH(float inIntensityMultiplier)
{
	using Stored = SphericalHarmonicsL2Serializable;
	// Starts from default probes, because the loop below never writes the last coefficient of a
	// channel.
	SphericalHarmonics.assign(m_SphericalHarmonics.size(), {});
	for (std::size_t probe = 0; probe < m_SphericalHarmonics.size(); ++probe)
	{
		const std::vector<float>& stored = m_SphericalHarmonics[probe].m_SphericalHarmonics;
		// Reads at most 24 floats per probe. A shorter list leaves the remaining coefficients at
		// their defaults.
		for (std::size_t i = 0; i < std::min(stored.size(), Stored::COLORS * Stored::HARMONICS); ++i)
		{
			// Stored channel by channel: float 13 goes to channel 13 / 8 = 1, coefficient 13 % 8 =
			// 5. m_Weight isn't applied here.
			SphericalHarmonics[probe].Coefficients[i / Stored::HARMONICS][i % Stored::HARMONICS] =
			    stored[i] * inIntensityMultiplier;
		}
	}
}

void LightProbeManipulator::LightProbeInfoVersions::SphericalHarmonicsL2Serializable::Describe(
    engine::RecordDescription<SphericalHarmonicsL2Serializable>& outRecord)
{
	outRecord.Field("m_SphericalHarmonics", &SphericalHarmonicsL2Serializable::m_SphericalHarmonics);
}

void LightProbeManipulator::LightProbeInfoVersions::Version::Describe(engine::RecordDescription<Version>& outRecord)
{
	outRecord.Field("m_Weight", &Version::m_Weight);
	outRecord.Field("m_SphericalHarmonics", &Version::m_SphericalHarmonics);
}

void LightProbeManipulator::LightProbeInfoVersions::Describe(
    engine::RecordDescription<LightProbeInfoVersions>& outRecord)
{
	outRecord.Field("m_Versions", &LightProbeInfoVersions::m_Versions);
}

// --- Modifiable copy ---

void LightProbeManipulator::HandleCreated()
{
	if (ScenesProbes() != nullptr)
	{
		engine::RenderSettings::ChangeBaked();
		ReadCurrentLightProbes();
	}
}

void LightProbeManipulator::HandleStarted()
{
	if (ScenesProbes() == nullptr)
	{
		SetEnabled(false);
	}
}

void LightProbeManipulator::HandleLateUpdate()
{
	// However many probes were set during the frame, the whole set is written back once.
	if (m_IsDirty)
	{
		ApplyChanges();
	}
}

void LightProbeManipulator::HandleDisabled()
{
	m_Coefficients.clear();
	m_Positions.clear();
	// Drops pending changes too. Otherwise the next late update could write the emptied copy over
	// the scene's probes.
	m_IsDirty = false;
}

void LightProbeManipulator::ReadCurrentLightProbes()
{
	if (const engine::LightProbes* probes = ScenesProbes())
	{
		m_Positions = probes->Positions();
		m_Coefficients = probes->Probes();
	}
}

void LightProbeManipulator::ApplyChanges()
{
	if (engine::BakedLight* baked = engine::RenderSettings::ChangeBaked())
	{
		engine::LightProbes probes = baked->Probes();
		probes.SetProbes(m_Coefficients);
		baked->SetProbes(std::move(probes));
	}
	m_IsDirty = false;
}

const engine::LightProbe& LightProbeManipulator::GetProbeCoefficients(int inIndex)
{
	// `at` throws for an index outside the copy. A negative one becomes a huge unsigned number and
	// throws as well.
	return m_Coefficients.at(static_cast<std::size_t>(inIndex));
}

void LightProbeManipulator::SetProbeCoefficients(int inIndex, const engine::LightProbe& inCoefficients)
{
	m_Coefficients.at(static_cast<std::size_t>(inIndex)) = inCoefficients;
	m_IsDirty = true;
}

// --- Light direction ---

engine::Vector3 LightProbesMath::GetLightDirection(const engine::Vector3& inPosition, const engine::Renderer*)
{
	const engine::LightProbes* probes = ScenesProbes();
	return probes != nullptr ? DirectionOf(probes->At(inPosition)) : engine::Vector3();
}

engine::Vector3 LightProbesMath::DirectionOf(const engine::LightProbe& inProbe)
{
	// Weight of the three first-order spherical harmonics for a surface. Each colour channel provides one axis.
	constexpr float SIDE = 0.325735f;
	// Example: a coefficient 3 of -2 in channel 0 gives x = 0.65147.
	return {-SIDE * inProbe.Coefficients[0][3], -SIDE * inProbe.Coefficients[1][1], SIDE * inProbe.Coefficients[2][2]};
}

} // namespace Lumora
