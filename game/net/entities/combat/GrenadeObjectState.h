#pragma once

#include "game/net/entities/combat/ProjectileStateBase.h"

class GrenadeBullet;

// A thrown grenade, always owned by the server.
class GrenadeObjectState final : public ProjectileStateBase
{
public:
	void Attached() override;

protected:
	void RegisterEvents() override;
	engine::TokenHandle GetProjectileStateToken() const override;
	void OnPositionChanged_NonOwner() override;
	void OnHitChanged_NonOwner() override;
	void SetPosition() override;

private:
	GrenadeBullet& Grenade() const;
	// The server throws earlier than the thrower's own hand, which would still hold the grenade.
	engine::Task HideUntilHandOpens();
	void HandleExplosion();
};
