#pragma once

#include "engine/core/Event.h"
#include "game/characters/records/BaseMemory.h"
#include "game/defs/characters/EnemyDefs.h"
#include "game/defs/characters/EnemyType.h"
#include "game/defs/match/MultiplayerDefs.h"

#include <memory>

// Identifies a character: as the source of a hit, as a target, in the statistics. Players have one too, but without AI.
class BasicBrain : public engine::Trackable
{
public:
	// What alerted a character.
	enum class EventType
	{
		HearEngine = 0,
		SightEngine = 1,
		Damage = 2
	};

	BasicBrain(GameDefs::EnemyType inType, std::unique_ptr<BaseMemory> inMemory);

	engine::Event<BasicBrain&, EventType> OnEventNotification; // the character that was noticed
	engine::Event<BasicBrain&> OnVisibilityNotification;
	engine::Event<BasicBrain&, int> OnLevelChanged;

	GameDefs::EnemyType Type;
	MultiplayerDefs::Side Side = MultiplayerDefs::Side::NoSide; // its side in the match
	float SizeRadius = 0.0f;                                    // metres
	bool CanBeMindControlled = false;
	EnemyDefs::WeightCategories WeightCategory{}; // not set for characters without their own body

	// The setters always raise their events.
	int Level() const { return m_Level; }
	void SetLevel(int inLevel);
	bool IsVisible() const { return m_IsVisible; }
	void SetIsVisible(bool inIsVisible);

	// False once the character is gone, even if the brain is still referenced.
	bool IsValid() const { return m_IsValid; }
	void SetIsValid(bool inIsValid) { m_IsValid = inIsValid; }
	bool IsActive() const { return m_IsActive; }
	void SetIsActive(bool inIsActive) { m_IsActive = inIsActive; }
	virtual bool IsAlive() const = 0;

	void Notify(BasicBrain& inEventSource, EventType inEventType) { OnEventNotification(inEventSource, inEventType); }

	// Backend ID of the player, or ID of the bot. Empty for all others, and on clients.
	const std::string& PlayFabID();

	const AI_ID& GetID() const { return m_Memory->AI_ID; }
	BaseMemory& Memory() const { return *m_Memory; }

private:
	std::unique_ptr<BaseMemory> m_Memory;
	int m_Level = 0;
	std::string m_PlayFabID;
	bool m_IsVisible = false;
	bool m_IsValid = false;
	bool m_IsActive = false;
};
