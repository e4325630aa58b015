#pragma once

#include "engine/animation/BodyBone.h"
#include "game/characters/health/ObjectStatus.h"

// Hit zone of a human. Its damage is transferred to the whole human. Counts headshots.
class BodyPartStatus : public ObjectStatus
{
public:
	// `LastBone` if not set.
	engine::BodyBone BoneType() const { return m_BoneType; }
	// The status of the whole human, set when the body is assembled.
	BodyPartStatus* RootBodyPartStatus() const { return m_RootBodyPartStatus.Get(); }
	void SetRootBodyPartStatus(engine::Ref<BodyPartStatus> inRoot) { m_RootBodyPartStatus = std::move(inRoot); }

	void HandleDeath(float inRemainingHP, DamageType inType, const HitInfo* inHit) override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::BodyBone m_BoneType = engine::BodyBone::LastBone;
	engine::Ref<BodyPartStatus> m_RootBodyPartStatus;
};
