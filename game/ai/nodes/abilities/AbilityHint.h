#pragma once

#include "engine/core/Component.h"
#include "game/core/scene/ComponentSingleton.h"

#include <vector>

class BasicBrain;

// A place in a level where it makes sense to put up something. Only the server has it. While somebody stands there,
// it is taken.
class AbilityHint : public engine::Component
{
public:
	using BrainList = std::vector<engine::Ref<BasicBrain>>;

	using Filter = bool (*)(const AbilityHint&);

	const BrainList& LockedBy() const { return m_LockedBy; }

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;
	void HandleUpdate() override;
	void HandleDestroyed() override;

private:
	float m_Radius = 1.0f;
	BrainList m_LockedBy;
	int m_FrameCounter = 0;
};

// The hints of one kind, in the order in which they came.
class AbilityHintList
{
public:
	void AddHint(AbilityHint& inHint) { m_HintList.emplace_back(inHint); }
	// Of those that fit, or of all. The one who asks does not take it from himself. None when there is none.
	AbilityHint* GetClosestUnlockedHintInGivenRadius(const engine::Vector3& inPosition, float inRadius,
	                                                 const BasicBrain* inBrainToIgnore,
	                                                 AbilityHint::Filter inFits = nullptr) const;

private:
	std::vector<engine::Ref<AbilityHint>> m_HintList;
};

class SentryGunHintManager final : public Singletons::ComponentSingleton<SentryGunHintManager>, public AbilityHintList
{
};

class TripMineHintManager final : public Singletons::ComponentSingleton<TripMineHintManager>, public AbilityHintList
{
};

class SentryGunHint final : public AbilityHint
{
public:
	static void Describe(engine::TypeDescription& outType) { AbilityHint::Describe(outType); }
	void HandleStarted() override;
};

class TripMineHint final : public AbilityHint
{
public:
	static void Describe(engine::TypeDescription& outType) { AbilityHint::Describe(outType); }
	void HandleStarted() override;
};
