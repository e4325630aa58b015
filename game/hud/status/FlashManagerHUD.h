#pragma once

#include "game/core/scene/ComponentSingleton.h"

namespace engine
{
class Image;
}

class FlashGrenadeBullet;

// Whitens the screen when a flash grenade blinds the player: the more he looked at it and the nearer it was.
class FlashManagerHUD final : public Singletons::ComponentSingleton<FlashManagerHUD>
{
public:
	void CreateFlashEffect(FlashGrenadeBullet& inGrenade);
	void StopFlashEffect();
	// More than half of the picture is white.
	static bool IsBlinding() { return Instance() != nullptr && Instance()->m_LastAlpha > 0.5f; }

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;

private:
	engine::Task ListenToGrenades();
	engine::Task Flash(float inAlpha, float inSeconds, int inTaskID);
	engine::Task Fade(int inTaskID);
	void Show(float inAlpha);

	engine::Ref<engine::Image> m_FlashImage;
	int m_TaskID = 0;         // the latest flash or fading counts
	float m_LastAlpha = 0.0f; // as shown
	float m_LastMult = 0.0f;  // where the fading begins
};
