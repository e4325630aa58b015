#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <vector>

namespace engine
{

// A light source. Directional lights and spotlights shine along the object's forward direction.
class Light final : public Component
{
public:
	enum class LightKind
	{
		Directional,
		Point,
		Spot
	};
	// Priority when there are too many lights. Important ones go first.
	enum class LightMode
	{
		Automatic,
		Important,
		Unimportant
	};

	void HandleEnabled() override;
	void HandleDisabled() override;

	LightKind Kind() const { return m_Kind; }
	void SetKind(LightKind inKind) { m_Kind = inKind; }
	const engine::Color& Color() const { return m_Color; }
	void SetColor(const engine::Color& inColor) { m_Color = inColor; }
	float Intensity() const { return m_Intensity; }
	void SetIntensity(float inIntensity) { m_Intensity = inIntensity; }
	float Range() const { return m_Range; }
	void SetRange(float inRange) { m_Range = inRange; }
	// Full cone angle of a spotlight, in degrees.
	float SpotAngle() const { return m_SpotAngle; }
	// Bit mask of the layers that it lights.
	int LayerMask() const { return m_LayerMask; }
	void SetLayerMask(int inMask) { m_LayerMask = inMask; }
	LightMode Mode() const { return m_Mode; }
	void SetMode(LightMode inMode) { m_Mode = inMode; }
	bool CastsShadow() const { return m_CastsShadow; }
	void SetCastsShadow(bool inCastsShadow) { m_CastsShadow = inCastsShadow; }

	// All enabled lights, unsorted.
	static const std::vector<Light*>& All();

	static void Describe(TypeDescription& outType);

private:
	LightKind m_Kind = LightKind::Point;
	engine::Color m_Color;
	float m_Intensity = 1.0f;
	float m_Range = 10.0f;
	float m_SpotAngle = 30.0f;
	int m_LayerMask = -1;
	LightMode m_Mode = LightMode::Automatic;
	bool m_CastsShadow = false;
};

} // namespace engine
