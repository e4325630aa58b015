#pragma once

#include "game/weapons/explosives/GrenadeBullet.h"

namespace engine
{
class NetEntity;
}

// Blinds instead of wounding. Its secondary damage is how long, in seconds, its falloff how far.
class FlashGrenadeBullet final : public GrenadeBullet
{
public:
	// The local player has seen it.
	engine::Event<FlashGrenadeBullet&> OnFlashExplosion;

	using GrenadeBullet::Explode;
	void Explode(const engine::Vector3& inContactPoint, bool inIsSynchronizedExplosion) override;

	// Everybody around learns of it; those who see it are blinded. The server alone decides.
	static void FlashServerSurroundings(const engine::SceneObject& inSource, float inRadius, float inDuration);
	static void SendFlashEvent(engine::NetEntity& inTarget, float inDuration);

	void HandleStarted() override;
	void HandleDestroyed() override;

private:
	void FlashClient();
	static void FlashBrain(const engine::Vector3& inSourcePosition, BasicBrain& outTarget, float inDuration);
	static void NotifyBrainAboutFlash(BasicBrain& outBrain, float inDuration, const engine::Vector3& inOrigin);
};
