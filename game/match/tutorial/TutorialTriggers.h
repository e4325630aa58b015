#pragma once

#include "game/match/triggers/MessageReceiver.h"

// What the lesson hears of where the player is, each once: who comes back must not be set back. Other matches go
// without.
class TutorialTrigger : public MessageReceiver
{
public:
	void HandleStarted() override;

protected:
	void OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject* inSource) final;
	virtual void HandlePlayerEntered() = 0;
	// Whether the lesson is past this, or not there yet.
	virtual bool WasTriggered() const { return m_WasTriggered; }

private:
	bool m_WasTriggered = false;
};

// The first bot appears.
class TutorialPlayerAITrigger final : public TutorialTrigger
{
protected:
	void HandlePlayerEntered() override;
	bool WasTriggered() const override;
};

// The player is warned of it.
class TutorialPlayerTrigger final : public TutorialTrigger
{
protected:
	void HandlePlayerEntered() override;
	bool WasTriggered() const override;

private:
	engine::Task WarnOfOfficer();
};

// In both parts.
class TutorialPlayerInsideBuildingTrigger final : public TutorialTrigger
{
protected:
	void HandlePlayerEntered() override;
	bool WasTriggered() const override { return false; }
};
