#pragma once

#include "game/match/heist/Drill.h"
#include "game/match/heist/IContentState.h"
#include "game/match/triggers/MessageReceiver.h"

namespace engine
{
class MeshCollider;
template <class Record>
class RecordDescription;
} // namespace engine

// Door of a safe, and the bags behind it. Its drill opens and closes it on every peer; only the number of bags is
// replicated.
class VaultDoor final : public MessageReceiver, public ITargetedObject, public IContentState
{
public:
	enum class SafeState : int
	{
		Closed = 0,
		RetractingPistons = 1,
		Opening = 2,
		Open = 3
	};

	// Objects that represent one bag.
	struct BagContentHolder
	{
		std::vector<engine::Ref<engine::SceneObject>> m_BagContent;

		static void Describe(engine::RecordDescription<BagContentHolder>& outRecord);
	};

	engine::Event<VaultDoor&> OnVaultOpening;
	engine::Event<VaultDoor&> OnSafeStateChanged;
	engine::Event<int> OnSafeContentCountChanged;
	engine::Event<bool> OnRangeChange;

	Drill::DrillDifficulty Difficulty() const { return m_Difficulty; }
	void SetDifficulty(Drill::DrillDifficulty inDifficulty) { m_Difficulty = inDifficulty; }
	SafeState State() const { return m_SafeState; }
	void SetState(SafeState inState);

	// Closes the safe immediately and refills it with all bags.
	void SetClosed();
	// Opens the safe immediately and without a sound, for late joiners.
	void SetOpen();
	void StartOpening();
	// Objects around a safe that is used in the match.
	void SetVisibleObjects(bool inAreVisible);
	// Shown to heisters while the drill can be placed.
	engine::SceneObject* DrillIcon() const { return m_DrillIcon.Get(); }

	int ContentCount() const override { return m_ContentCount; }
	void SetContentCount(int inCount) override;
	void RemoveOneContent() { SetContentCount(m_ContentCount - 1); }
	void ReturnOneContent() { SetContentCount(m_ContentCount + 1); }

	float TargetProgressTime() const override { return m_TargetProgressTime; }
	void SetTargetProgressTime(float inSeconds) override { m_TargetProgressTime = inSeconds; }
	bool GetActualStateByTarget(const HumanGameData& inHuman, bool inIsInRange) const override;
	float GetRequiredTime() const override { return m_TimeToTakeBag; }
	void OnTargetUsed(HumanGameData& outHuman) override;
	void OnTargetStartedUsing(const std::string&) override {}
	void OnTargetStoppedUsing() override {}
	TargetKind GeTargetKind(const HumanGameData&) const override { return TargetKind::Loot; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	void OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject* inSource) override;

private:
	void MarkOpen();
	void ShowBags();

	// --- Set in the level ---
	std::vector<engine::Ref<engine::SceneObject>> m_ObjectsToHide;
	engine::Ref<engine::SceneObject> m_DrillIcon;
	engine::Ref<engine::Collider> m_DoorMeshCollider;
	engine::Ref<engine::AudioSource> m_PistonsSound;
	float m_TimeToTakeBag = 2.0f;
	std::vector<BagContentHolder> m_BagContentHolder;

	// --- Runtime state ---
	Drill::DrillDifficulty m_Difficulty = Drill::DrillDifficulty::None;
	SafeState m_SafeState = SafeState::Closed;
	engine::Ref<engine::ClipPlayer> m_Animation;
	int m_ContentCount = 0;
	float m_TargetProgressTime = 0.0f;
};
