#pragma once

#include "game/abilities/deployables/ProjectileBase.h"
#include "game/defs/match/TeamAIDefs.h"

#include <string>

namespace engine
{
class Light;
class MeshRenderer;
} // namespace engine

// Proximity mine: explodes when an enemy of its owner is in range and in sight, or when it is shot. At the end of its
// lifetime it does no damage.
class TripMineProjectile final : public ProjectileBase
{
public:
	// Where the feet would stand on the ground below: a player can lay a mine in the middle of a jump.
	static engine::Vector3 PlaceBelow(const engine::Vector3& inFeet);
	void SetFeatures(float inDamage, float inRange, float inSoundRange);
	// Hearing range of the alarm, which only enemies hear.
	void SetSoundRange(float inMetres);
	void SetOwner(HumanBrain* inBrain, MultiplayerDefs::Side inSide) override;
	// Green for the local player's side, red for the other side.
	void SetLightColor(MultiplayerDefs::Side inSide);
	float Range() const { return m_Range; }

	// Returns the nearest mine of that side or of a friendly one, armed or not. Only mines count whose blast radius
	// plus `inMargin` (metres) reaches the position; returns nullptr if there is none.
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
	void UpdateLightColor();
	void HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*) { Trigger(); }
	void Trigger();
	void ApplyDamage();
	engine::Task StartRangeMonitor(int inTaskID);
	engine::Task CheckLineOfSight(engine::Ref<HumanBrain> inTarget, int inTaskID);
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
