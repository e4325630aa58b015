#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/defs/weapons/WeaponDefs.h"

class ObjectStatus;
struct HitInfo;

// Tells that the local player has hit somebody. A scene may be without one.
class BulletHitManager final : public Singletons::ComponentSingleton<BulletHitManager>
{
public:
	// The weapon, or none, and whether it was a head shot.
	engine::Event<WeaponDefs::WeaponID, bool> OnBulletHit;

	void FireBulletHit(bool inIsCritical) { OnBulletHit(WeaponDefs::WeaponID::Error, inIsCritical); }
	// Neither shields nor the dead count.
	void FireBulletHit(const ObjectStatus& inStatus, const HitInfo& inHit);
};
