#pragma once

#include "game/core/scene/ComponentSingleton.h"

namespace engine
{
class Image;
}

class FlashGrenadeBullet;

// Flashbang effect: whitens the screen when a flash grenade explodes, depending on the distance and on where the player
// looks.
class FlashManagerHUD final : public Singletons::ComponentSingleton<FlashManagerHUD>
{
public:
	void CreateFlashEffect(FlashGrenadeBullet& inGrenade);
	void StopFlashEffect();
	// Whether the screen is more than half white.
	static bool IsBlinding() { return Instance() != nullptr && Instance()->m_LastAlpha > 0.5f; }

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;

private:
	engine::Task ListenToGrenades();
	engine::Task Flash(float inAlpha, float inSeconds, int inTaskID);
	engine::Task Fade(int inTaskID);
	void Show(float inAlpha);

	engine::Ref<engine::Image> m_FlashImage;
	int m_TaskID = 0;         // latest flash or fade; older ones end
	float m_LastAlpha = 0.0f; // current opacity
	float m_LastMult = 0.0f;  // opacity at the start of the fade
};
