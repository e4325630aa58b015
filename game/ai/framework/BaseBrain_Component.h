#pragma once

#include "engine/core/Component.h"
#include "game/defs/characters/EnemyType.h"
#include "game/defs/match/TeamAIDefs.h"

#include <memory>

class BaseMemory;
class BasicBrain;

// Gives the character that it stands on, or below, a brain for as long as it lives.
class BaseBrain_Component : public engine::Component
{
public:
	BaseBrain_Component();
	~BaseBrain_Component() override;

	// None before the component is created.
	BasicBrain* GetBrain() const { return m_Brain.get(); }
	BaseMemory* GetMemory() const;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

protected:
	virtual std::unique_ptr<BasicBrain> CreateBrain(GameDefs::EnemyType inType, TeamAIDefs::Side inSide) = 0;
	virtual void SetupMemory(BasicBrain& outBrain);

private:
	TeamAIDefs::Side m_Side = TeamAIDefs::Side::Zombies;
	GameDefs::EnemyType m_Type = GameDefs::EnemyType::ZombieStandart;
	std::unique_ptr<BasicBrain> m_Brain;
};
