#pragma once

#include "game/core/pools/PooledComponent.h"

namespace engine
{
class Image;
struct Color;
} // namespace engine

// One segment of the health and shield bar above a character.
class HealthCellHUD final : public PooledComponent
{
public:
	void SetColor(const engine::Color& inColor);
	// 0 to 1.
	void SetFill(float inPart);

	void Activate() override;
	void Deactivate(bool inReturnToPool) override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Image> m_Slider; // fills from the left
	engine::Ref<engine::Image> m_Image;  // has the colour
};
