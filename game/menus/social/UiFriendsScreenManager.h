#pragma once

#include "engine/core/Component.h"

#include <string>

class UiFriendsList;
class UiFriendsRequestList;
class UiToggleGroup;

namespace engine
{
class InputField;
class Label;
} // namespace engine

// Friends screen, with tabs for the friends, the search and the incoming requests.
class UiFriendsScreenManager final : public engine::Component
{
public:
	static constexpr float RefreshTime = 10.0f; // in seconds

	void OpenScreen() { TabSelected(0); }
	void TabSelected(int inTabId);
	void InputSearchPressed();
	void SearchResult(std::string inText);
	void InputSearchBoxChanged(const std::string&) {}

	void HandleEnabled() override;
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void LoadFriendsList();
	void LoadFriendsRequestList();
	void FriendsListRefreshed();
	void RequestFriendsRefresh();
	void HandleSubmitted(const std::string& inText);

	engine::Ref<UiToggleGroup> ToggleGroup;
	engine::Ref<engine::SceneObject> FriendsTab;
	engine::Ref<engine::SceneObject> SearchTab;
	engine::Ref<engine::SceneObject> FriendsRequestTab;
	engine::Ref<UiFriendsList> FriendsList;
	engine::Ref<engine::SceneObject> NoFriends;
	engine::Ref<engine::InputField> InputText;
	engine::Ref<engine::Label> ResultText;
	engine::Ref<engine::SceneObject> NoFriendsRequest;
	engine::Ref<UiFriendsRequestList> FriendsRequestList;

	int _selectedTab = 0;
	float _timePassed = 0.0f;
	bool m_HasAsked = false; // a friend request was sent since the tab was opened
};
