#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/defs/characters/DestructionDefs.h"

#include <vector>

namespace engine
{
template <class Record>
class RecordDescription;
}

struct HitInfo;

// Health points (HP) and a shield (SP) that is used up first.
class ObjectStatusBase : public engine::Component
{
public:
	engine::Event<> OnReset;

	// The setters raise no events and never kill.
	float ActualHP() const { return m_HP; }
	void SetActualHP(float inValue) { m_HP = inValue; }
	float ActualSP() const { return m_SP; }
	void SetActualSP(float inValue) { m_SP = inValue; }
	float MaximumHP() const { return m_MaxHP; }
	void SetMaximumHP(float inValue) { m_MaxHP = inValue; }
	float MaximumSP() const { return m_MaxSP; }
	void SetMaximumSP(float inValue) { m_MaxSP = inValue; }
	bool IsDeath() const { return m_IsDeath; }
	void SetIsDeath(bool inValue) { m_IsDeath = inValue; }
	// Sets the current and the maximum value.
	void ResetHP(float inValue);
	void ResetSP(float inValue);

	// Returns the damage left after the shield.
	virtual float RemoveShield(float inDamage);
	// Returns the remaining health, which can be negative.
	virtual float RemoveHealth(float inDamage);
	// Restores full health and shield, and revives dead objects.
	virtual void Restart();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	float m_HP = 100.0f;
	float m_SP = 100.0f;
	float m_MaxHP = 0.0f;
	float m_MaxSP = 0.0f;
	bool m_IsDeath = false;
};

// Defines the order of steps when damage is dealt. Subclasses define who else is damaged and which events are raised.
template <class T_HitInfo>
class ObjectStatusTemplate : public ObjectStatusBase
{
public:
	using DamageType = DestructionDefs::DamageType;

	// Deals damage. Transferred damage comes from another status, such as that of a body part. inHit can be nullptr.
	virtual void DoDamage(float inDamage, DamageType inType, const T_HitInfo* inHit, bool inIsTransferred = false)
	{
		const float health = ActualHP();
		const float shield = ActualSP();
		RemoveHealth(RemoveShield(inDamage));
		// In full, even if the shield absorbed a part.
		TransferDamage(inDamage, inType, inHit);
		const bool isUnhurt = ActualHP() == health && ActualSP() == shield;
		SendDamageEvents(isUnhurt ? 0.0f : inDamage, inType, inHit, inIsTransferred);
		HandleDeath(ActualHP(), inType, inHit);
	}

	// Reports a push; listeners apply the force.
	virtual void ApplyForce(float inForce, const T_HitInfo* inHit, bool inIsTransferred = false)
	{
		SendForceEvents(inForce, inHit, inIsTransferred);
		TransferForce(inForce, inHit);
	}

	// For healing, and for clients that follow the server. Reports the change as damage, which is negative for healing.
	// If it kills, the death is reported with inCause and the health reduced by inOverkill.
	void SetHPDoDamage(float inNewHP, DamageType inCause = DamageType::Script, float inOverkill = 0.0f)
	{
		const float change = ActualHP() - inNewHP;
		SetActualHP(inNewHP);
		SendDamageEvents(change, DamageType::Script, nullptr, false);
		TransferDamage(change, DamageType::Script, nullptr);
		HandleDeath(ActualHP() - inOverkill, inCause, nullptr);
	}

	// Kills if there is no health left, once per life.
	virtual void HandleDeath(float inRemainingHP, DamageType inType, const T_HitInfo* inHit)
	{
		if (inRemainingHP <= 0.0f && !IsDeath())
		{
			SetIsDeath(true);
			SendDestructionEvents(inRemainingHP, inType, inHit);
		}
	}

protected:
	virtual void TransferDamage(float inDamage, DamageType inType, const T_HitInfo* inHit) = 0;
	virtual void TransferForce(float inForce, const T_HitInfo* inHit) = 0;
	virtual void SendDamageEvents(float inDamage, DamageType inType, const T_HitInfo* inHit, bool inIsTransferred) = 0;
	virtual void SendForceEvents(float inForce, const T_HitInfo* inHit, bool inIsTransferred) = 0;
	virtual void SendDestructionEvents(float inRemainingHP, DamageType inType, const T_HitInfo* inHit) = 0;
};

// Health of anything that can be damaged: humans, each of their body parts, turrets, glass. It doesn't know the
// network: on the server it takes damage; on clients it follows the server's values and raises the same events.
class ObjectStatus : public ObjectStatusTemplate<HitInfo>
{
public:
	struct TransferDamageTo
	{
		float m_Multiplier = 1.0f;
		engine::Ref<ObjectStatus> m_Target;

		static void Describe(engine::RecordDescription<TransferDamageTo>& outRecord);
	};

	// Damage, remaining shield and health, type, hit (can be nullptr), and whether it was transferred from another
	// status. The damage is 0 if nothing was lost.
	engine::Event<float, float, float, DamageType, const HitInfo*, bool> OnDamageReceived;
	// The first argument is the remaining health, at most 0.
	engine::Event<float, DamageType, const HitInfo*> OnDestruction;
	engine::Event<float, const HitInfo*, bool> OnForceReceived;

	// If false, hits are reported and transferred, but cost no health or shield here.
	bool m_RemoveHPSPWhenDamaged = true;

	const std::vector<TransferDamageTo>& TransferTargets() const { return m_TransferDamageTo; }
	// Transfers damage and pushes to the target. Adding the same target again has no effect.
	void AddTransferTarget(ObjectStatus& inTarget, float inMultiplier = 1.0f);

	// Kills immediately, without a damage event.
	virtual void ForceDeath(float inRemainingHP, DamageType inType, const HitInfo* inHit);

	float RemoveShield(float inDamage) override;
	float RemoveHealth(float inDamage) override;

	static void Describe(engine::TypeDescription& outType);

protected:
	void TransferDamage(float inDamage, DamageType inType, const HitInfo* inHit) override;
	void TransferForce(float inForce, const HitInfo* inHit) override;
	void SendDamageEvents(float inDamage, DamageType inType, const HitInfo* inHit, bool inIsTransferred) override;
	void SendForceEvents(float inForce, const HitInfo* inHit, bool inIsTransferred) override;
	void SendDestructionEvents(float inRemainingHP, DamageType inType, const HitInfo* inHit) override;

private:
	std::vector<TransferDamageTo> m_TransferDamageTo; // must not form a cycle
};

// Health of an object that needs no functions beyond ObjectStatus.
class ObjectStatusWrapper final : public ObjectStatus
{
};
