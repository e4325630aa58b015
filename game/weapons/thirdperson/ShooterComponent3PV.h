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

// Interface of a third-person weapon, for the component that makes it fire. It belongs to a bot, a turret or another
// client's player.
class ShooterComponent3PV : public engine::Component
{
public:
	enum class FireMode
	{
		Standart = 0,
		Alternative1 = 1,
		Alternative2 = 2
	};

	// Raised by each call of a setter, even if the value stays the same.
	engine::Event<bool> OnCanShootChanged;
	engine::Event<bool> OnCanReloadChanged;
	engine::Event<bool> OnIsReloadingChanged;

	bool IsFiring() const { return m_IsFiring; }

	// Fires at an object, and follows it from then on.
	virtual void BeginFire(engine::SceneObject& inTarget, FireMode inMode) = 0;
	virtual void BeginFire(const Position& inTarget, FireMode inMode) = 0;
	virtual void StopFire(FireMode inMode) = 0;
	// nullptr without a target: then the weapon fires straight ahead.
	virtual Position* Target() = 0;
	virtual void SetTarget(const std::optional<Position>& inTarget) = 0;

	// For the holder: the weapon itself fires without checking them.
	virtual bool CanShoot() const = 0;
	virtual bool CanReload() const = 0;
	virtual bool IsReloading() const = 0;
	// Whether the magazine is less than half full, and so worth a reload in a quiet moment.
	virtual bool IsMagazineLow() const { return false; }
	virtual void BeginReload() = 0;
	virtual void BulletLoaded() = 0;
	virtual void StopReload() = 0;

	// Call it after the weapon has been attached to its owner. `inBody` may be nullptr.
	virtual void SetupShooter(BasicBrain& inBrain, engine::CharacterController* inBody) = 0;

protected:
	void SetIsFiring(bool inIsFiring) { m_IsFiring = inIsFiring; }

	engine::Ref<::HumanGameData> m_HumanGameData;
	engine::Ref<::HumanData> m_HumanData;

private:
	bool m_IsFiring = false;
};
