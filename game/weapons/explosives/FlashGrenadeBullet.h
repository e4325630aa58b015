#pragma once

#include "game/weapons/explosives/GrenadeBullet.h"

namespace engine
{
class NetEntity;
}

// Flash grenade (flashbang): blinds instead of doing damage. `SecondaryDamage` is the duration in seconds,
// `FalloffDistanceMax` the range.
class FlashGrenadeBullet final : public GrenadeBullet
{
public:
	// Raised if the local player has seen the flash.
	engine::Event<FlashGrenadeBullet&> OnFlashExplosion;

	using GrenadeBullet::Explode;
	void Explode(const engine::Vector3& inContactPoint, bool inIsSynchronizedExplosion) override;

	// Notifies all brains in range, and blinds those with a line of sight. In PvP matches, only the server does this.
	static void FlashServerSurroundings(const engine::SceneObject& inSource, float inRadius, float inDuration);
	static void SendFlashEvent(engine::NetEntity& inTarget, float inDuration);

	void HandleStarted() override;
	void HandleDestroyed() override;

private:
	void FlashClient();
	static void FlashBrain(const engine::Vector3& inSourcePosition, BasicBrain& outTarget, float inDuration);
	static void NotifyBrainAboutFlash(BasicBrain& outBrain, float inDuration, const engine::Vector3& inOrigin);
};
