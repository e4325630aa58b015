#pragma once

#include "engine/maths/Matrix4.h"
#include "engine/maths/Shapes.h"
#include "engine/render/BakedLight.h"
#include "engine/window/GlObject.h"

#include <array>
#include <vector>

namespace engine
{

class Camera;
class Light;
class RenderSettings;

using Float4 = std::array<float, 4>;

// Uniform block that all shaders of a view share. The layout must match that in `ShaderSource::HEAD`.
struct ViewUniforms
{
	static constexpr std::size_t MAX_LIGHTS = 16;

	Matrix4 ViewProjection;
	Matrix4 WorldToShadow;
	Float4 Eye{};
	Float4 SunDirection{};
	Float4 SunColor{};
	Float4 AmbientTop{};
	Float4 AmbientBottom{};
	Float4 FogColor{};
	Float4 Fog{};
	Float4 SkyTop{};
	Float4 SkyBottom{};
	std::array<Float4, MAX_LIGHTS> LightPlaces{};
	std::array<Float4, MAX_LIGHTS> LightColors{};
	std::array<Float4, MAX_LIGHTS> LightDirections{};
	Float4 RimColor{};
	Float4 Grade{};
	std::array<Float4, BakedLight::MAX_REFLECTION_PROBES> ProbeMins{};
	std::array<Float4, BakedLight::MAX_REFLECTION_PROBES> ProbeMaxs{};
	std::array<Float4, BakedLight::MAX_REFLECTION_PROBES> ProbeOrigins{};
};

// The most important point lights and spotlights of a view, sorted by importance.
class ViewLights
{
public:
	void Gather(const Vector3& inEye, float inFarPlane, ViewUniforms& outBlock);
	// Returns the lights that affect the bounds most, as indices into the uniform block; 255 ends the list.
	std::array<std::uint8_t, 4> Choose(const Bounds& inBounds, int inLayer) const;
	bool IsEmpty() const { return m_Lights.empty(); }
	bool HasSpots() const { return m_HasSpots; }

private:
	struct Entry
	{
		const Light* Source;
		Vector3 Position;
		float Range;
		float Strength;
		float Weight;
		int LayerMask;
	};

	std::vector<Entry> m_Lights;
	bool m_HasSpots = false;
};

// Returns the sun for these settings, or nullptr if there is no directional light.
const Light* FindSun(const RenderSettings& inSettings);
// Converts a gamma-encoded colour to linear light, by squaring it.
Float4 ToLight(const Color& inColor, float inFactor = 1.0f);

} // namespace engine
