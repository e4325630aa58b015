#include "game/weapons/bullets/BulletHitManager.h"

#include "engine/core/ComponentType.h"

namespace
{
const engine::Registration<BulletHitManager> BULLET_HIT_MANAGER_REGISTRATION("BulletHitManager");
} // namespace
