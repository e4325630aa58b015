#pragma once

#include "game/defs/weapons/WeaponDefs.h"
#include "game/hud/status/HUDBase.h"

namespace engine
{
class Image;
}

class ScreenEffect;

// Connection indicator: one light for incoming and one for outgoing packets, and a warning when nothing arrives any
// more.
class NetworkIndicatorHUD final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override { StartTask(Watch()); }

private:
	engine::Task Watch();

	engine::Ref<engine::Image> m_Incoming;
	engine::Ref<engine::Image> m_Outgoing;
	engine::Ref<engine::Image> m_BadConnection;
};

// Hit marker at the crosshair, with a different one for headshots.
class BulletHitHUD final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override { StartTask(WaitForManager()); }

private:
	engine::Task WaitForManager();
	void OnBulletHit(WeaponDefs::WeaponID inWeapon, bool inIsCritical);

	engine::Ref<ScreenEffect> m_Hit;
	engine::Ref<ScreenEffect> m_ContinuousHit;
	engine::Ref<ScreenEffect> m_CriticalHit;
	double m_TimeStamp = 0.0; // time of the last marker
};

// Visible only while the first-person view is active. Hidden while the player chooses a character, even if they already
// have a body, between the rounds of the tutorial, and on the death screen.
class OnlyInPlayHUD final : public engine::Component
{
public:
	void HandleUpdate() override;
};

// Icon and colour of the side that the player's character belongs to.
class AvatarHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	void InitCurrentClientPlayerGameData() override { StartTask(ShowCharacter()); }

private:
	engine::Task ShowCharacter();

	engine::Ref<engine::Image> LifeCircle;
	engine::Ref<engine::Image> HeisterIcon;
	engine::Ref<engine::Image> CopIcon;
};
