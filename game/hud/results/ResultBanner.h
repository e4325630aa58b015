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

// Banner that announces a victory or defeat.
class ResultBanner final : public engine::Component
{
public:
	// Blue for a victory and red for a defeat, whatever the player's side.
	static const engine::Color& ColorOf(bool inIsWon);
	// Waits a second until the banner is in place. Also plays the sound of the effect, if inHasSound.
	static engine::Task ShowParticleEffects(engine::Ref<ScreenEffect> inEffect, bool inHasSound = true);

	// If inDetails is empty, the line with details doesn't change.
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
