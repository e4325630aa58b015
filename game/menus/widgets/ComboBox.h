#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Template.h"
#include "engine/maths/Vector.h"

#include <functional>
#include <string>
#include <vector>

namespace engine
{
class Button;
class Label;
class UiRect;
} // namespace engine

namespace Ui::Common
{

// Dropdown list that opens over the other elements.
class ComboBox final : public engine::Component
{
public:
	using ItemCallback = std::function<void(int)>;

	engine::Event<const std::string&> OnSelectionChanged;

	// The callback gets the clicked item's index within this call.
	void AddItems(const std::vector<std::string>& inTexts, const ItemCallback& inCallback = {});
	std::vector<engine::Button*> CreateItems(const std::vector<std::string>& inTexts, const ItemCallback& inCallback);
	// Sets up keyboard and gamepad navigation between adjacent items.
	static void CreateNavigation(const std::vector<engine::Button*>& inButtons);

	void ShowPopUp(bool inIsShown);
	void OnComboBoxClicked() { ShowPopUp(!m_IsShown); }
	void OnItemClicked(int inIndex);
	void SetSelectedIndex(int inIndex) { OnItemClicked(inIndex); }
	const std::string& SelectedItem() const { return m_SelectedItem; }

	void HandleStarted() override;
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task MoveList();
	static void SelectButtonIn(engine::SceneObject& inObject);
	bool IsPressedOutside() const;

	engine::Ref<engine::Label> m_ComboBoxText;
	engine::Ref<engine::UiRect> m_Panel; // the list
	engine::Ref<engine::UiRect> m_ItemContainer;
	engine::Ref<engine::UiRect> m_TargetTransform; // parent of the opened list, which draws it on top
	engine::Template m_Item;                       // with a label and a button

	std::string m_SelectedItem;
	bool m_IsShown = true;
	// The list's original position, which it follows after it has been moved to m_TargetTransform.
	engine::Ref<engine::SceneObject> m_OriginalParent;
	engine::Vector3 m_OriginalPosition;
	std::vector<std::string> m_Items;
};

} // namespace Ui::Common
