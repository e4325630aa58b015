#pragma once

#include "game/match/triggers/MessageReceiver.h"

// Advances the tutorial when the player reaches a place. Works only once, because a returning player must not be set
// back. Removed in other game modes.
class TutorialTrigger : public MessageReceiver
{
public:
	void HandleStarted() override;

protected:
	void OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject* inSource) final;
	virtual void HandlePlayerEntered() = 0;
	// Whether the tutorial has passed this step, or hasn't reached it yet.
	virtual bool WasTriggered() const { return m_WasTriggered; }

private:
	bool m_WasTriggered = false;
};

// Spawns the first bot.
class TutorialPlayerAITrigger final : public TutorialTrigger
{
protected:
	void HandlePlayerEntered() override;
	bool WasTriggered() const override;
};

// Warns the player of the first bot.
class TutorialPlayerTrigger final : public TutorialTrigger
{
protected:
	void HandlePlayerEntered() override;
	bool WasTriggered() const override;

private:
	engine::Task WarnOfOfficer();
};

// Reports to analytics that the player has entered the building, in both rounds.
class TutorialPlayerInsideBuildingTrigger final : public TutorialTrigger
{
protected:
	void HandlePlayerEntered() override;
	bool WasTriggered() const override { return false; }
};
