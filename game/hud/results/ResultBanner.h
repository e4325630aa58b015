#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <string>

namespace engine
{
class Image;
class Label;
} // namespace engine

class ScreenEffect;

// Tells the player in large letters that he has won or lost.
class ResultBanner final : public engine::Component
{
public:
	// Blue is won and red is lost, whatever side he plays.
	static const engine::Color& ColorOf(bool inIsWon);
	// After a second, when the banner stands. Its sound plays with it.
	static engine::Task ShowParticleEffects(engine::Ref<ScreenEffect> inEffect);

	// Empty details leave that line as it is.
	void Show(bool inIsWon, const std::string& inText, const std::string& inDetails);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Label> m_Text;
	engine::Ref<engine::Image> m_Gradient;
	engine::Ref<engine::Image> m_BG;
	engine::Ref<engine::Image> m_DetailsGradient;
	engine::Ref<engine::Label> m_Details;
	engine::Ref<ScreenEffect> m_VictoryFX;
	engine::Ref<ScreenEffect> m_DefeatFX;
	engine::TaskHandle m_Effects;
};
