/*
 * Registers BulletHitManager as a component type under its own name.
 */
#include "game/weapons/BulletHitManager.h"

#include "engine/core/ComponentType.h"

namespace
{
const engine::Registration<BulletHitManager> REGISTRATION("BulletHitManager");
} // namespace
