#pragma once

#include "game/match/heist/Drill.h"
#include "game/match/heist/IContentState.h"

class TargetInteraction;

// The getaway van, to which heisters deliver their bags.
class Van final : public engine::Component, public ITargetedObject, public IContentState
{
public:
	enum class VanState : int
	{
		Initialize = 0, // used in this match
		Disabled = 1
	};

	engine::Event<Van&> OnVanStateChanged;
	// New number of bags, and difficulty of the safe that the last one came from. Only the server knows the latter.
	engine::Event<int, Drill::DrillDifficulty> OnVanContentCountChanged;

	VanState State() const { return m_State; }
	// A change of state removes all bags.
	void SetState(VanState inState);
	int ContentCount() const override { return m_ContentCount; }
	void SetContentCount(int inCount) override { SetContentCount(inCount, true); }
	void SetContentCount(int inCount, bool inIsHeard); // inIsHeard: plays the van's door for new bags
	void ShowBag() { SetContentCount(m_ContentCount + 1); }
	// Removes all bags without raising an event.
	void Reset();
	// Where to stand to use it. nullptr without a `TargetInteraction`.
	engine::SceneObject* TargetTransform() const;

	float TargetProgressTime() const override { return m_TargetProgressTime; }
	void SetTargetProgressTime(float inSeconds) override { m_TargetProgressTime = inSeconds; }
	bool GetActualStateByTarget(const HumanGameData& inHuman, bool inIsInRange) const override;
	float GetRequiredTime() const override { return m_TimeToPutBag; }
	void OnTargetUsed(HumanGameData& outHuman) override;
	void OnTargetStartedUsing(const std::string&) override {}
	void OnTargetStoppedUsing() override {}
	TargetKind GeTargetKind(const HumanGameData&) const override { return TargetKind::Throw; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	// --- Set in the level ---
	engine::Ref<TargetInteraction> m_TargetInteraction;
	std::vector<engine::Ref<engine::SceneObject>> m_ObjectsToHide;
	float m_TimeToPutBag = 2.0f;
	std::vector<engine::Ref<engine::SceneObject>> m_Bags; // in order of delivery

	// --- Runtime state ---
	int m_ContentCount = 0;
	VanState m_State = VanState::Initialize;
	Drill::DrillDifficulty m_BagSafeDifficulty = Drill::DrillDifficulty::None;
	float m_TargetProgressTime = 0.0f;
};
