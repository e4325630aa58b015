#pragma once

#include "engine/core/Component.h"
#include "engine/render/LightProbes.h"

#include <vector>

namespace engine
{
class Renderer;
template <class Record>
class RecordDescription;
} // namespace engine

namespace Lumora
{

// Modifiable copy of the scene's light probes. Applies all changes of a frame at its end. No scene has one yet;
// the game only uses its records of baked versions.
class LightProbeManipulator : public engine::Component
{
public:
	// Versions in which a scene's light probes were baked.
	struct LightProbeInfoVersions
	{
		// Second-order spherical harmonics without the last coefficient of each colour channel.
		struct SphericalHarmonicsL2Serializable
		{
			static constexpr std::size_t COLORS = 3;
			static constexpr std::size_t HARMONICS = 8;

			std::vector<float> m_SphericalHarmonics;

			static void Describe(engine::RecordDescription<SphericalHarmonicsL2Serializable>& outRecord);
		};
		struct Version
		{
			float m_Weight = 1.0f;
			std::vector<SphericalHarmonicsL2Serializable> m_SphericalHarmonics; // in the order of the scene's probes
			std::vector<engine::LightProbe> SphericalHarmonics;

			void CopySerializedSHtoEngineSH(float inIntensityMultiplier);

			static void Describe(engine::RecordDescription<Version>& outRecord);
		};

		std::vector<Version> m_Versions;

		static void Describe(engine::RecordDescription<LightProbeInfoVersions>& outRecord);
	};

	static constexpr int COEFFICIENTS_PER_PROBE = 27; // as in `engine::LightProbe`

	static void ReadCurrentLightProbes();
	static void ApplyChanges();
	// SetWeight and SetVersion do nothing: the versions of a region don't change the light probes.
	static void SetWeight(int, float, const std::vector<LightProbeInfoVersions>&) {}
	static void SetVersion(int, const std::vector<LightProbeInfoVersions>&) {}

	void HandleCreated() override;
	void HandleStarted() override;
	void HandleLateUpdate() override;
	void HandleDisabled() override;

	// --- Not called yet ---
	static const engine::LightProbe& GetProbeCoefficients(int inIndex);
	static void SetProbeCoefficients(int inIndex, const engine::LightProbe& inCoefficients);
	static void AddCoefficients(float inWeight, const engine::LightProbe& inCoefficients, engine::LightProbe& ioSum)
	{
		ioSum += inCoefficients * inWeight;
	}

private:
	static inline std::vector<engine::LightProbe> m_Coefficients;
	static inline std::vector<engine::Vector3> m_Positions;
	static inline bool m_IsDirty = false;
};

class LightProbeManipulator_Wrapper final : public LightProbeManipulator
{
};

struct LightProbesMath
{
	// Returns the direction towards the strongest light at a position, not normalised. Zero if the scene has no light
	// probes.
	static engine::Vector3 GetLightDirection(const engine::Vector3& inPosition, const engine::Renderer* inRenderer);
	static engine::Vector3 DirectionOf(const engine::LightProbe& inProbe);
};

} // namespace Lumora
