#pragma once

#include "engine/animation/BodyBone.h"
#include "game/characters/health/ObjectStatus.h"

// One zone of a human in which it can be hit. Its links lead to the human.
class BodyPartStatus : public ObjectStatus
{
public:
	// `LastBone`: none.
	engine::BodyBone BoneType() const { return m_BoneType; }
	// The human's own status, told by whoever puts the body together.
	BodyPartStatus* RootBodyPartStatus() const { return m_RootBodyPartStatus.Get(); }
	void SetRootBodyPartStatus(engine::Ref<BodyPartStatus> inRoot) { m_RootBodyPartStatus = std::move(inRoot); }

	void HandleDeath(float inRemainingHP, DamageType inType, const HitInfo* inHit) override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::BodyBone m_BoneType = engine::BodyBone::LastBone;
	engine::Ref<BodyPartStatus> m_RootBodyPartStatus;
};
