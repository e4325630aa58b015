#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Button;
class Image;
class Label;
class Sprite;
class UiElement;
} // namespace engine

struct PopupData
{
	std::string Title;
	std::string Message;
	std::shared_ptr<engine::Sprite> Icon{};
};

// A dialog of one or more pages, at the root of its template. It comes and goes with the animations of its elements,
// also while the game's time stands still, and ends itself.
class UiDialog final : public engine::Component
{
public:
	using Action = std::function<void()>;

	// Of its elements' names; they stay whatever screen opens below them.
	static constexpr const char* ELEMENT_PREFIX = "Popup_";

	// Shows them from the first on.
	void SetData(std::vector<PopupData> inPages);
	// Each turn of a page calls the first action; closing calls the second. A dialog of a single page calls both when
	// it is read to its end. The others belong to the extra buttons, one each.
	void SetCallbacks(const Action& inContinueCallback, const Action& inSkipCallback,
	                  const std::vector<Action>& inCallbacks);
	void ShowNext();
	void CloseDialog();

	void RegisterToUiManager();
	void UnregisterFromUiManager();

	// Seconds.
	float GetInAnimationsTimeAndDelay() const;
	float GetInBetweenAnimationsTimeAndDelay() const;
	float GetOutAnimationsTimeAndDelay() const;

	void HandleCreated() override;
	void HandleEnabled() override { RegisterToUiManager(); }
	void HandleDisabled() override { UnregisterFromUiManager(); }

	static void Describe(engine::TypeDescription& outType);

private:
	void Show();
	void ShowPage(std::size_t inPage);
	engine::Task ShowContent();
	engine::Task TurnPage();
	engine::Task Close();

	engine::Ref<engine::Label> _title;
	engine::Ref<engine::Label> _message;
	engine::Ref<engine::Image> _icon;
	engine::Ref<engine::Button> _skipButton;
	engine::Ref<engine::Button> _continueButton;
	std::vector<engine::Ref<engine::Button>> _extraButtons;
	std::vector<engine::Ref<engine::UiElement>> _animatedInBetween;     // what a turn of the page changes
	std::vector<engine::Ref<engine::UiElement>> _animatedOnShowAndHide; // the frame around it
	// Seconds; less than 0 takes those of the animations.
	float OpeningTime = -1.0f;
	float ClosingTime = -1.0f;
	float InBetweenTime = -1.0f;

	engine::Event<> _continueCallback;
	engine::Event<> _skipCallback;
	std::vector<PopupData> _allData;
	std::size_t _currentIteration = 0; // pages shown so far
	std::string _popupEventName;
	std::string _popupInbetweenEventName;
	bool m_IsBusy = false; // a page is being turned, or it closes: presses do not count
};

// Makes dialogs from the templates in data/templates/UI/Dialogs.
class UiDialogManager
{
public:
	using Action = UiDialog::Action;

	static void ShowPopup(const std::string& inTemplate, const std::string& inTitle, const std::string& inMessage,
	                      const Action& inContinueCallback, const Action& inCloseButtonCallback,
	                      const std::vector<Action>& inCallbacks = {});
	// A page for each message, all with the same title.
	static void ShowPopup(const std::string& inTemplate, const std::string& inTitle,
	                      const std::vector<std::string>& inMessages, const Action& inContinueCallback,
	                      const Action& inCloseButtonCallback, const std::vector<Action>& inCallbacks = {});
	// As many pages as the longer list; what the other one lacks is empty.
	static void ShowPopup(const std::string& inTemplate, const std::vector<std::string>& inTitles,
	                      const std::vector<std::string>& inMessages, const Action& inContinueCallback,
	                      const Action& inCloseButtonCallback, const std::vector<Action>& inCallbacks = {});

	static void OnPopupClose() { _currentPopup = nullptr; }
	// All of them at once, without their callbacks: the menu that asked is gone.
	static void DestroyAll();

private:
	static inline engine::Ref<engine::SceneObject> _popupContainer;
	static inline engine::Ref<UiDialog> _currentPopup; // the latest one
};
