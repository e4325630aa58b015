#pragma once

#include "engine/core/Component.h"
#include "game/defs/characters/DestructionDefs.h"

namespace engine
{
class Animator;
}

class HumanStatus;
struct HitInfo;

// Hit reactions: a human's model flinches when shot, depending on the side that the bullet came from.
class HitAnimator final : public engine::Component
{
public:
	static constexpr float HitAnimationDuration = 0.4f; // seconds from one flinch to the next

	// Call it before the model is activated.
	void SetHumanStatus(engine::Ref<HumanStatus> inStatus);
	// Records the direction of a hit that the server reported: a character who dies falls that way. The client's own
	// bullets may hit after the death, or not at all.
	void RecordHit(const engine::Vector3& inDirection);

	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	enum class Side : int
	{
		None = 0,
		Front = 3,
		Left = 4,
		Right = 5,
		Back = 6
	};

	void HandleDamageReceived(float inDamage, float inRemainingSP, float inRemainingHP,
	                          DestructionDefs::DamageType inType, const HitInfo* inHit, bool inIsTransferred);
	Side SideOf(const engine::Vector3& inDirection) const;
	engine::Task Flinch(Side inSide);

	engine::Ref<HumanStatus> m_HumanStatus;
	engine::Ref<engine::Animator> m_Animator;
	double m_timelock = 0.0;
};
