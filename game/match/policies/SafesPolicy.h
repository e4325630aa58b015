#pragma once

#include "engine/core/Subscriptions.h"
#include "game/match/policies/GameModePolicy.h"

#include <vector>

class Drill;
class GameModeBase;

// Selects the safes of a match and tracks the heisters' progress: they win the round by opening all of them. If time
// runs out while drills are working, there is extra time (overtime). Clients follow the states of the drills, and also
// show the player what to do.
class SafesPolicy : public GameModePolicy
{
public:
	using Drills = std::vector<engine::Ref<Drill>>;

	// Uses all drills in the loaded scenes.
	explicit SafesPolicy(engine::Component& outOwner);
	~SafesPolicy() override = default;
	void Release() override;

	const Drills& AllDrills() const { return m_Drills; }
	const Drills& ChosenDrills() const { return m_ChosenDrills; }
	bool IsExtraTime() const { return m_IsExtraTime; }

	// --- On the server ---
	void PrepareForRound();
	// Resets the drills of the match.
	void PrepareDrills();
	void SetWaiting();
	// Runs until no drill is working any more.
	engine::Task StartExtraTime();
	void SetJammed();

	// --- On a client ---
	void SetIsExtraTime(bool inIsExtraTime);
	virtual void PrepareChosenDrillsClient();

protected:
	virtual void ChooseDrills();
	virtual void OnDrillStateChangedServer(Drill& inDrill);

	GameModeBase* GameMode() const;

	Drills m_Drills;
	Drills m_PremiumDrills; // both in the level's order
	Drills m_StandardDrills;
	Drills m_ChosenDrills;

private:
	void Restart();
	void ChooseDrill(const Drills& inDrills);
	void ChooseAdditionalDrill(const Drills& inDrills);
	void SortChosen();
	bool IsChosen(const Drill& inDrill) const;
	void AddChosen(Drill& inDrill);
	void RemoveChosen(const Drill& inDrill);
	void OnDrillStateChanged(Drill& inDrill);

	engine::Task ExtraTimeTask(int inTaskId);
	Drill* GetExtraTimeDrill();
	static void SetRemainingTime(const Drill& inDrill, GameModeBase& outMode);

	void OnDrillStateChangedClient(Drill& inDrill);
	engine::Task SetStateMessage(engine::Ref<Drill> inDrill);
	engine::Task ResetMessage(int inTaskId);
	void SetMessage(const Drill& inDrill);
	void SetMessage(const char* inText);
	void ShowBaseMessage();

	int m_DrillCounter = 0; // opened in this round; on the server
	engine::Subscriptions m_DrillSubscriptions;
	bool m_IsExtraTime = false;
	int m_ExtraCounter = 0; // drills still working
	int m_ExtraTimeTaskID = 0;

	// On a client.
	bool m_IsBaseMessageShown = false;
	int m_MessageTaskID = 0;
};
