#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/defs/weapons/WeaponDefs.h"

class ObjectStatus;
struct HitInfo;

// Raises an event for hit markers when the local player has hit a target. A scene may have none.
class BulletHitManager final : public Singletons::ComponentSingleton<BulletHitManager>
{
public:
	// With the weapon, or `Error` if it is unknown, and whether it was a headshot.
	engine::Event<WeaponDefs::WeaponID, bool> OnBulletHit;

	void FireBulletHit(bool inIsCritical) { OnBulletHit({}, inIsCritical); }
	// Ignores hits on shields and on the dead.
	void FireBulletHit(const ObjectStatus& inStatus, const HitInfo& inHit);
};
