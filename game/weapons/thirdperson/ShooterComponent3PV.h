#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/match/bots/Position.h"

#include <optional>

namespace engine
{
class CharacterController;
}

class BasicBrain;
class HumanData;
class HumanGameData;

// A weapon as others see it in somebody's hands, for whoever makes it fire. Here it may be that of a bot, of another
// player or of a turret.
class ShooterComponent3PV : public engine::Component
{
public:
	enum class FireMode
	{
		Standart = 0,
		Alternative1 = 1,
		Alternative2 = 2
	};

	// Raised by every setting, also of the same value.
	engine::Event<bool> OnCanShootChanged;
	engine::Event<bool> OnCanReloadChanged;
	engine::Event<bool> OnIsReloadingChanged;

	bool IsFiring() const { return m_IsFiring; }

	// At something that it follows from then on.
	virtual void BeginFire(engine::SceneObject& inTarget, FireMode inMode) = 0;
	virtual void BeginFire(const Position& inTarget, FireMode inMode) = 0;
	virtual void StopFire(FireMode inMode) = 0;
	// What it aims at; none: straight ahead.
	virtual Position* Target() = 0;
	virtual void SetTarget(const std::optional<Position>& inTarget) = 0;

	// The holder asks them: the weapon itself fires whenever it is told to.
	virtual bool CanShoot() const = 0;
	virtual bool CanReload() const = 0;
	virtual bool IsReloading() const = 0;
	// Less than half full: worth a reload when nothing else is to be done.
	virtual bool IsMagazineLow() const { return false; }
	virtual void BeginReload() = 0;
	virtual void BulletLoaded() = 0;
	virtual void StopReload() = 0;

	// Once it is linked to its owner. A turret has no body.
	virtual void SetupShooter(BasicBrain& inBrain, engine::CharacterController* inBody) = 0;

protected:
	void SetIsFiring(bool inIsFiring) { m_IsFiring = inIsFiring; }

	engine::Ref<::HumanGameData> m_HumanGameData;
	engine::Ref<::HumanData> m_HumanData;

private:
	bool m_IsFiring = false;
};
