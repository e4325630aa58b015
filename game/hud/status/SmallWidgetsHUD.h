#pragma once

#include "game/defs/weapons/WeaponDefs.h"
#include "game/hud/status/HUDBase.h"

namespace engine
{
class Image;
}

class ScreenEffect;

// Two lamps for what comes from the server and what goes to it, and a sign when nothing comes any more.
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

// Marks at the crosshair that a shot has hit, and whether it was the head.
class BulletHitHUD final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override { StartTask(WaitForManager()); }
	void HandleDestroyed() override;

private:
	engine::Task WaitForManager();
	void OnBulletHit(WeaponDefs::WeaponID inWeapon, bool inIsCritical);

	engine::Ref<ScreenEffect> m_Hit;
	engine::Ref<ScreenEffect> m_ContinuousHit;
	engine::Ref<ScreenEffect> m_CriticalHit;
	double m_TimeStamp = 0.0; // of the last mark
};

// Seen while the player looks through his character's eyes: not while he chooses one, though the body may already be
// there, not between the lesson's rounds, and not while he is dead and reads who has killed him.
class OnlyInPlayHUD final : public engine::Component
{
public:
	void HandleUpdate() override;
};

// The sign and the colour of the side that the player's character belongs to.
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
