#pragma once

#include "game/abilities/deployables/ProjectileBase.h"
#include "game/defs/match/TeamAIDefs.h"

#include <string>

namespace engine
{
class Light;
class MeshRenderer;
} // namespace engine

// Lies on the ground and waits for enemies of whoever laid it. Shooting it sets it off as well. When its time is up it
// is gone without any harm.
class TripMineProjectile final : public ProjectileBase
{
public:
	// Where the feet would stand on the ground below: a player can lay a mine in the middle of a jump.
	static engine::Vector3 PlaceBelow(const engine::Vector3& inFeet);
	void SetFeatures(float inDamage, float inRange, float inSoundRange);
	// How far off its enemies hear it.
	void SetSoundRange(float inMetres);
	void SetOwner(HumanBrain* inBrain, MultiplayerDefs::Side inSide) override;
	// Green for the side of the player at this machine, red for all others.
	void SetLightColor(MultiplayerDefs::Side inSide);
	float Range() const { return m_Range; }

	// The nearest one that somebody of this side or a friend of his has laid, armed or not yet. None when its blast
	// would end so many metres before the place.
	static const TripMineProjectile* FindFriendlyMine(TeamAIDefs::Side inSide, const engine::Vector3& inPlace,
	                                                  float inMargin);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	using ProjectileBase::Explode;
	void Explode(int inTaskID, bool inIsSynchronized) override;

private:
	void PaintLight();
	void HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*) { Trigger(); }
	void Trigger();
	void ApplyDamage();
	engine::Task StartRangeMonitor(int inTaskID);
	engine::Task LookFor(engine::Ref<HumanBrain> inTarget, int inTaskID);
	engine::Task StartFlashing(int inTaskID);
	void HandleModeChanged(const std::string& inProperty);

	engine::Ref<engine::Light> m_Light;
	engine::Ref<engine::MeshRenderer> m_LightFlareRenderer;
	engine::Ref<engine::AudioSource> m_AlarmBeep;
	float m_Range = 2.0f;

	float m_Damage = 0.0f;
	engine::Ref<ObjectStatus> m_ObjectStatus;
	int m_MonitorTaskID = 0;
	TeamAIDefs::Side m_Side = TeamAIDefs::Side::Neutral; // of its owner
	MultiplayerDefs::Side m_MultiplayerSide = MultiplayerDefs::Side::NoSide;
};
