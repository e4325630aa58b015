#pragma once

#include "game/core/scene/ComponentSingleton.h"
#include "game/stats/feed/NetTutorialEventListener.h"

#include <optional>

namespace engine
{
class Label;
class Selectable;
} // namespace engine

class PlayAnimsHUD;
class TrackedObjectiveHUD;

// The tutorial's messages, one at a time: while one is read the player can do nothing; when he has read the last of a
// row, the server hears of it.
class TutorialPopUpHUD final : public Singletons::ComponentSingleton<TutorialPopUpHUD>
{
public:
	using Message = NetTutorialEventListener::TutorialMessageType;

	void ShowPopUp(Message inType);
	void OnClick();

	// What a message hides: the markers of the safes, and the drill's hint.
	void SetHidden(engine::Ref<engine::SceneObject> inTrackedObjectives, engine::Ref<engine::SceneObject> inHints);

	// In the lesson nobody drills before the first policeman is stopped.
	static bool IsOpponentFirst() { return Instance() != nullptr && Instance()->m_IsOpponentFirst; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleDestroyed() override;

private:
	engine::Task HandleClick();
	void HidePopUp();
	void BlockActions(bool inBlock);
	engine::Task ShowTutorialMoveAimHint();
	engine::Task UnblockMoving();
	void LetMoveAndAnswer();

	engine::Ref<engine::Label> m_MessageText;
	engine::Ref<engine::Selectable> m_Continue;
	engine::Ref<engine::SceneObject> m_Advisor;
	engine::Ref<engine::SceneObject> m_AdvisorCop;
	engine::Ref<engine::Label> m_MoveHint;
	engine::Ref<engine::Label> m_LookHint;
	engine::Ref<engine::SceneObject> m_TrackedObjectivesGO;
	engine::Ref<engine::SceneObject> m_HintsGO;
	Message m_TutorialMessageType = Message::Welcome;
	bool m_IsBlocked = true; // the second part's player has not been let go yet
	bool m_IsClicked = false;
	bool m_IsOpponentFirst = false;
	double m_ShownAt = 0.0;
	std::optional<Message> m_Waiting; // came while another was put away
};

// In a tutorial match it brings the messages' screen, and a sign that leads to the opponent.
class TutorialLoaderHUD final : public engine::Component
{
public:
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	// So that he is found when he is out of sight.
	static engine::Task MarkOpponent(engine::Ref<TrackedObjectiveHUD> inMark);

	engine::Ref<engine::SceneObject> m_Parent;
	engine::Ref<engine::SceneObject> m_TrackedObjectivesGO;
	engine::Ref<engine::SceneObject> m_HintsGO;
};
