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

// Shows the messages of the tutorial, one at a time. Blocks the player's input while a message is open. When the last
// message of a sequence was read, it notifies the server.
class TutorialPopUpHUD final : public Singletons::ComponentSingleton<TutorialPopUpHUD>
{
public:
	using Message = NetTutorialEventListener::TutorialMessageType;

	void ShowPopUp(Message inType);
	void OnClick();

	// Sets what a message hides: the markers of the safes, and the drill's hint.
	void SetHidden(engine::Ref<engine::SceneObject> inTrackedObjectives, engine::Ref<engine::SceneObject> inHints);

	// Whether the player has to stop the first police opponent before they can drill.
	static bool IsOpponentFirst() { return Instance() != nullptr && Instance()->m_IsOpponentFirst; }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	engine::Task HandleClick();
	void HidePopUp();
	void BlockActions(bool inBlock);
	engine::Task ShowTutorialMoveAimHint();
	engine::Task UnblockMoving();
	void UnblockAndReply();

	engine::Ref<engine::Label> m_MessageText;
	engine::Ref<engine::Selectable> m_Continue;
	engine::Ref<engine::SceneObject> m_Advisor;
	engine::Ref<engine::SceneObject> m_AdvisorCop;
	engine::Ref<engine::Label> m_MoveHint;
	engine::Ref<engine::Label> m_LookHint;
	engine::Ref<engine::SceneObject> m_TrackedObjectivesGO;
	engine::Ref<engine::SceneObject> m_HintsGO;
	Message m_TutorialMessageType = Message::Welcome;
	bool m_IsBlocked = true; // the player of the police part can't move yet
	bool m_IsClicked = false;
	bool m_IsOpponentFirst = false;
	double m_ShownAt = 0.0;
	std::optional<Message> m_Waiting; // arrived while another message was closing
};

// In tutorial matches, creates the screen for the messages, and a marker that leads to the opponent.
class TutorialLoaderHUD final : public engine::Component
{
public:
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	// Marks the opponent while they are out of sight.
	static engine::Task MarkOpponent(engine::Ref<TrackedObjectiveHUD> inMark);

	engine::Ref<engine::SceneObject> m_Parent;
	engine::Ref<engine::SceneObject> m_TrackedObjectivesGO;
	engine::Ref<engine::SceneObject> m_HintsGO;
};
