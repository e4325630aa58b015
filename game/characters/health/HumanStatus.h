#pragma once

#include "game/characters/health/BodyPartStatus.h"

#include <optional>

class HumanBrain;
class RagdollController;

enum class Rarity : int;

// The health of a whole human, on its topmost object.
class HumanStatus : public BodyPartStatus
{
public:
	// A limb came off.
	engine::Event<engine::BodyBone, DamageType, const HitInfo*> OnBodyPartDestroyed;

	HumanStatus();
	~HumanStatus() override;

	const std::vector<engine::Ref<BodyPartStatus>>& BodyPartStatuses() const { return m_BodyPartStatuses; }
	// For whoever puts the body together.
	void AddBodyPartStatus(BodyPartStatus& inPart);
	// The first of that bone, or none.
	BodyPartStatus* GetChildBodyBone(engine::BodyBone inBone) const;
	// Full health for that level.
	void UpdateValues(int inLevel, Rarity inRarity);
	// Another model: the parts that can come off stay those of the first.
	void SetRagdollController(engine::Ref<RagdollController> inController);
	void ForceKillHuman(DamageType inType, const HitInfo* inHit);
	// A soldier's body stands on its feet again, animated; others have nothing to do.
	virtual void RestartRagdoll() {}

	// --- On clients, which hear of a blow first and then of what it did ---
	void RecordDamageEvent(float inDamage, DamageType inType);
	// As the server has it. Whoever dies now dies of the blow before.
	void ApplyServerHealth(float inHealth);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

protected:
	RagdollController* Ragdoll() const;
	virtual void HumanStatusOnHeadDestroyed(BodyPartStatus&, DamageType, const HitInfo*) {}

private:
	// What this status hears from a part that can come off.
	struct DelegateInfo
	{
		engine::Event<float, DamageType, const HitInfo*>::Listener m_Delegate;
		engine::Ref<BodyPartStatus> m_BodyPartStatus;
	};

	struct PendingDamage
	{
		DamageType m_Type;
		float m_Left; // of shield and health
	};

	void SetupGoreCallbacks();
	void HandlePartDestroyed(BodyPartStatus& inPart, DamageType inType, const HitInfo* inHit);
	void HandleDestruction(float inRemainingHP, DamageType inType, const HitInfo* inHit);
	void HandleSimulateDeath(DamageType inType);

	std::vector<engine::Ref<BodyPartStatus>> m_BodyPartStatuses;

	std::vector<DelegateInfo> m_DestructionDelegates;
	std::optional<PendingDamage> m_PendingDamage;
	engine::Ref<HumanBrain> m_Brain;
	engine::Ref<RagdollController> m_RagdollController;
};
