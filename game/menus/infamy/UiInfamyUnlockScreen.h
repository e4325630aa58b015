#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class Label;
}
class Menu3DItemsManager;

// Presents the character or item that the infamy track has just unlocked.
class UiInfamyUnlockScreen final : public engine::Component
{
public:
	void SetItem(const std::string& inItemId);
	void OnEnterFinished();
	void CloseInfamyUnlockPopup();
	void HideModel();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<Menu3DItemsManager> m_Menu3DItemsManager;
	engine::Ref<engine::Label> itemName;
	std::string _itemSound;
	bool m_IsSpoken = false; // the sound is a character's speech
};
