#include "engine/window/ViewUniforms.h"

#include "engine/maths/Scalar.h"
#include "engine/render/Light.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/RenderSettings.h"

#include <algorithm>
#include <cmath>

namespace engine
{

Float4 ToLight(const Color& inColor, float inFactor)
{
	return {inColor.R * inColor.R * inFactor, inColor.G * inColor.G * inFactor, inColor.B * inColor.B * inFactor,
	        inColor.A};
}

const Light* FindSun(const RenderSettings& inSettings)
{
	const Light* sun = inSettings.Sun.Get();
	if (sun != nullptr && sun->IsRunning())
	{
		return sun;
	}
	sun = nullptr;
	for (const Light* light : Light::All())
	{
		if (light->Kind() == Light::LightKind::Directional && (light->LayerMask() & 1) != 0 &&
		    (sun == nullptr || light->Intensity() > sun->Intensity()))
		{
			sun = light;
		}
	}
	return sun;
}

void ViewLights::Gather(const Vector3& inEye, float inFarPlane, ViewUniforms& outBlock)
{
	m_Lights.clear();
	m_HasSpots = false;
	for (const Light* light : Light::All())
	{
		if (light->Kind() == Light::LightKind::Directional || light->Intensity() <= 0.0f || light->Range() <= 0.0f)
		{
			continue;
		}
		const Vector3 position = light->Holder().Position();
		const float distance = Distance(position, inEye) - light->Range();
		const float mode = light->Mode() == Light::LightMode::Important     ? 10.0f
		                   : light->Mode() == Light::LightMode::Unimportant ? 0.1f
		                                                                    : 1.0f;
		if (distance < inFarPlane)
		{
			m_Lights.push_back({light, position, light->Range(), light->Intensity(),
			                    mode * light->Intensity() * light->Range() / std::max(distance, 1.0f),
			                    light->LayerMask()});
		}
	}
	const std::size_t count = std::min(m_Lights.size(), ViewUniforms::MAX_LIGHTS);
	std::partial_sort(m_Lights.begin(), m_Lights.begin() + static_cast<std::ptrdiff_t>(count), m_Lights.end(),
	                  [](const Entry& inA, const Entry& inB) { return inA.Weight > inB.Weight; });
	m_Lights.resize(count);
	for (std::size_t i = 0; i < count; ++i)
	{
		const Entry& entry = m_Lights[i];
		const Vector3 forward = entry.Source->Holder().Forward();
		const bool isSpot = entry.Source->Kind() == Light::LightKind::Spot;
		m_HasSpots = m_HasSpots || isSpot;
		const float half = entry.Source->SpotAngle() * 0.5f * DEGREES_TO_RADIANS;
		const float edge = std::cos(half);
		outBlock.LightPlaces[i] = {entry.Position.X, entry.Position.Y, entry.Position.Z,
		                           1.0f / (entry.Range * entry.Range)};
		outBlock.LightColors[i] = ToLight(entry.Source->Color(), entry.Strength);
		outBlock.LightColors[i][3] = isSpot ? edge : -2.0f;
		outBlock.LightDirections[i] = {forward.X, forward.Y, forward.Z,
		                               isSpot ? 1.0f / std::max(std::cos(half * 0.7f) - edge, 1e-3f) : 1.0f};
	}
}

std::array<std::uint8_t, 4> ViewLights::Choose(const Bounds& inBounds, int inLayer) const
{
	std::array<std::uint8_t, 4> chosen = {255, 255, 255, 255};
	std::array<float, 4> weights{};
	// Per-vertex lights cost next to nothing.
	const int pixelLights = RenderQuality::Current().PixelLights;
	const auto most = static_cast<std::size_t>(pixelLights > 0 ? std::clamp(pixelLights, 2, 4) : 4);
	for (std::size_t i = 0; i < m_Lights.size(); ++i)
	{
		const Entry& light = m_Lights[i];
		const Vector3 way = light.Position - inBounds.Center;
		const Vector3 outside{std::max(std::abs(way.X) - inBounds.HalfExtents.X, 0.0f),
		                      std::max(std::abs(way.Y) - inBounds.HalfExtents.Y, 0.0f),
		                      std::max(std::abs(way.Z) - inBounds.HalfExtents.Z, 0.0f)};
		const float near = 1.0f - outside.SquaredLength() / (light.Range * light.Range);
		if (near <= 0.0f || (light.LayerMask >> inLayer & 1) == 0)
		{
			continue;
		}
		float weight = near * light.Strength * light.Range;
		auto index = static_cast<std::uint8_t>(i);
		for (std::size_t place = 0; place < most; ++place)
		{
			if (weight > weights[place])
			{
				std::swap(weight, weights[place]);
				std::swap(index, chosen[place]);
			}
		}
	}
	return chosen;
}

} // namespace engine
