/*
 * Converts between slider positions and button sizes, and declares a menu page that holds a list
 * of touch items, one of them selected, next to a resize slider and buttons to apply, reset and
 * quit.
 */
#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
class Button;
class Slider;
class UiRect;
} // namespace engine

namespace Settings
{
class TouchControlDescriptor;
}

namespace Ui::MainMenu::Options
{
class TouchConfiguratorItem;
}

namespace NewMenus::MenuSettings
{

class SettingsToogleButton;

// Screen on which the player moves and resizes the touch buttons. Changes take effect only when applied.
class SettingButtonLayout final : public engine::Component
{
public:
	// Slider units per unit of size, so moving the slider by 1 changes the size by 0.25.
	static constexpr float SizeModifier = 4.0f;
	// The size at slider position 0, which keeps a button from shrinking to nothing.
	static constexpr float MinimalSize = 0.1f;

	// The two conversions are inverses and must be changed together. Slider 2 gives 2 / 4 + 0.1 =
	// 0.6, and ValueToSlider(0.6) gives (0.6 - 0.1) * 4 = 2 again.
	static float SliderToValue(float inSlider) { return inSlider / SizeModifier + MinimalSize; }
	static float ValueToSlider(float inValue) { return (inValue - MinimalSize) * SizeModifier; }

	void Apply();
	void Reset();
	void Back();

	void HandleEnabled() override;
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	using Item = Ui::MainMenu::Options::TouchConfiguratorItem;

	void InitTouchTransform();
	void AddItem(Settings::TouchControlDescriptor& inDescriptor);
	void ItemSelected(Item& inItem);
	void ItemSize_ValueSet(float inValue);
	void SetFire2ButtonEnable();
	void Fire2ButtonOnOnValueChanged(bool inIsOn);

	engine::Ref<engine::Slider> m_ResizeSlicer;
	engine::Ref<engine::Button> m_ApplyButton;
	engine::Ref<engine::Button> m_ResetButton;
	engine::Ref<engine::Button> m_QuitButton;
	engine::Ref<engine::SceneObject> m_InfoPopUp;
	engine::Ref<engine::UiRect> m_TouchItemsParent;
	engine::Ref<engine::UiRect> m_TouchArea; // limits the buttons' positions
	engine::Ref<SettingsToogleButton> m_Fire2ButtonToogleButton;

	bool m_Initialized = false;
	engine::Ref<Item> m_SelectedItem;
	std::vector<engine::Ref<Item>> m_TouchItems;
	engine::Ref<Item> m_Fire2TCI;
};

} // namespace NewMenus::MenuSettings
