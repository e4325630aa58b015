#pragma once

#include "game/characters/health/BodyPartStatus.h"

#include <optional>

class BasicBrain;
class RagdollController;

enum class Rarity : int;

// Health of a whole human, on its root object.
class HumanStatus : public BodyPartStatus
{
public:
	// A body part came off (dismemberment).
	engine::Event<engine::BodyBone, DamageType, const HitInfo*> OnBodyPartDestroyed;

	HumanStatus();
	~HumanStatus() override;

	// Called when the body is assembled.
	void AddBodyPartStatus(BodyPartStatus& inPart);
	// Returns the first part with that bone, or nullptr.
	BodyPartStatus* GetChildBodyBone(engine::BodyBone inBone) const;
	// Sets full health for that level.
	void UpdateValues(int inLevel, Rarity inRarity);
	// For another model. The parts that can come off stay those of the first one.
	void SetRagdollController(engine::Ref<RagdollController> inController);
	void ForceKillHuman(DamageType inType, const HitInfo* inHit);
	// Switches a soldier from ragdoll back to animation. Other humans don't need it.
	virtual void RestartRagdoll() {}

	// --- On clients, which receive damage events before the resulting health ---
	void RecordDamageEvent(float inDamage, DamageType inType);
	// Applies the server's health. Deaths use the last recorded damage.
	void ApplyServerHealth(float inHealth);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

	// --- Not called yet ---
	const std::vector<engine::Ref<BodyPartStatus>>& BodyPartStatuses() const { return m_BodyPartStatuses; }

protected:
	RagdollController* Ragdoll() const;
	virtual void HumanStatusOnHeadDestroyed(BodyPartStatus&, DamageType, const HitInfo*) {}

private:
	// Listener for a body part that can come off.
	struct DelegateInfo
	{
		engine::Event<float, DamageType, const HitInfo*>::Listener m_Delegate;
		engine::Ref<BodyPartStatus> m_BodyPartStatus;
	};

	struct PendingDamage
	{
		DamageType m_Type;
		float m_Left; // shield and health left after it
	};

	void SetupGoreCallbacks();
	void HandlePartDestroyed(BodyPartStatus& inPart, DamageType inType, const HitInfo* inHit);
	void HandleDestruction(float inRemainingHP, DamageType inType, const HitInfo* inHit);

	std::vector<engine::Ref<BodyPartStatus>> m_BodyPartStatuses;

	std::vector<DelegateInfo> m_DestructionDelegates;
	std::optional<PendingDamage> m_PendingDamage;
	engine::Ref<BasicBrain> m_Brain;
	engine::Ref<RagdollController> m_RagdollController;
};
