#pragma once

#include "game/net/entities/combat/ProjectileStateBase.h"

class GrenadeBullet;

// A thrown grenade. It is always the server's.
class GrenadeObjectState final : public ProjectileStateBase
{
public:
	void Attached() override;

protected:
	void RegisterEvents() override;
	void UnregisterEvents() override;
	engine::TokenHandle GetProjectileStateToken() const override;
	void OnPositionChanged_NonOwner() override;
	void OnHitChanged_NonOwner() override;
	void SetPosition() override;

private:
	GrenadeBullet& Grenade() const;
	void HandleExplosion();
};
