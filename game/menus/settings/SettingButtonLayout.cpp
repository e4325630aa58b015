#include "game/menus/settings/SettingButtonLayout.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/settings/SettingsWidgets.h"
#include "game/menus/settings/TouchConfiguratorItem.h"
#include "game/menus/widgets/Draggable.h"
#include "game/settings/options/SettingsManager.h"

#include <cmath>

using engine::UiManager;
using Settings::Controlls;

namespace NewMenus::MenuSettings
{

namespace
{

const engine::Registration<SettingButtonLayout> SETTING_BUTTON_LAYOUT("SettingButtonLayout");

} // namespace

void SettingButtonLayout::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ResizeSlicer", &SettingButtonLayout::m_ResizeSlicer);
	outType.Field("m_ApplyButton", &SettingButtonLayout::m_ApplyButton);
	outType.Field("m_ResetButton", &SettingButtonLayout::m_ResetButton);
	outType.Field("m_QuitButton", &SettingButtonLayout::m_QuitButton);
	outType.Field("m_InfoPopUp", &SettingButtonLayout::m_InfoPopUp);
	outType.Field("m_TouchItemsParent", &SettingButtonLayout::m_TouchItemsParent);
	outType.Field("m_TouchArea", &SettingButtonLayout::m_TouchArea);
	outType.Field("m_Fire2ButtonToogleButton", &SettingButtonLayout::m_Fire2ButtonToogleButton);
}

void SettingButtonLayout::HandleEnabled()
{
	if (!m_Initialized)
	{
		m_Initialized = true;
		InitTouchTransform();
		for (Settings::TouchControlDescriptor& control : Controlls::TouchControls)
		{
			if (!control.IsHiddenFromConfig())
			{
				AddItem(control);
			}
		}
	}
	else
	{
		for (const engine::Ref<Item>& item : m_TouchItems)
		{
			item->ResetSettings();
		}
		m_SelectedItem = nullptr;
	}
	Listen(m_Fire2ButtonToogleButton->m_Button->OnClicked, &SettingButtonLayout::SetFire2ButtonEnable);
	m_Fire2ButtonToogleButton->Load(Controlls::m_Fire2Button.Value(), 0.0f);
	Fire2ButtonOnOnValueChanged(Controlls::m_Fire2Button.Value());
}

void SettingButtonLayout::HandleStarted()
{
	m_ResizeSlicer->OnValueChanged.Add(this, &SettingButtonLayout::ItemSize_ValueSet);
	m_ApplyButton->OnClicked.Add(this, &SettingButtonLayout::Apply);
	m_ResetButton->OnClicked.Add(this, &SettingButtonLayout::Reset);
	m_QuitButton->OnClicked.Add(this, &SettingButtonLayout::Back);
	Controlls::m_Fire2Button.OnValueChanged.Add(this, &SettingButtonLayout::Fire2ButtonOnOnValueChanged);
}

void SettingButtonLayout::InitTouchTransform()
{
	m_TouchItemsParent->SetSizeDelta({});
	m_TouchItemsParent->SetAnchoredPosition({});
}

void SettingButtonLayout::AddItem(Settings::TouchControlDescriptor& inDescriptor)
{
	engine::SceneObject& object =
	    engine::SceneObject::Create("Touch" + std::string(engine::EnumName(inDescriptor.Type())));
	object.SetLayer(m_TouchItemsParent->Holder().Layer());
	object.SetParent(&m_TouchItemsParent->Holder(), engine::KeepPose::Reset);
	object.AddComponent<Ui::Common::Draggable>().SetLimiterRect(*m_TouchArea);
	auto& item = object.AddComponent<Item>();
	item.SetDescriptor(inDescriptor);
	m_TouchItems.emplace_back(item);
	if (inDescriptor.Type() == Settings::ActionControlType::Fire2)
	{
		m_Fire2TCI = item;
	}
	item.OnSelected.Add(this, &SettingButtonLayout::ItemSelected);
}

void SettingButtonLayout::ItemSelected(Item& inItem)
{
	m_SelectedItem = inItem;
	m_ResizeSlicer->SetValue(ValueToSlider(inItem.Current().Size()));
}

void SettingButtonLayout::ItemSize_ValueSet(float inValue)
{
	constexpr float SAME = 0.0001f;
	const float size = SliderToValue(inValue);
	if (m_SelectedItem && std::abs(size - m_SelectedItem->Current().Size()) >= SAME)
	{
		m_SelectedItem->UpdateDataValues();
		m_SelectedItem->Current().SetSize(size);
		m_SelectedItem->UpdateVisualValues();
	}
}

void SettingButtonLayout::Reset()
{
	Controlls::LoadDefaultTouchControls();
	if (m_Fire2ButtonToogleButton->m_IsEnabled)
	{
		SetFire2ButtonEnable();
	}
	Controlls::m_Fire2Button.SetValue(false);
	for (const engine::Ref<Item>& item : m_TouchItems)
	{
		item->ResetSettings();
	}
	UiManager::PlaySound(GlobalStrings::SoundMenuEnter);
	if (m_SelectedItem)
	{
		m_ResizeSlicer->SetValue(ValueToSlider(m_SelectedItem->Current().Size()));
	}
}

void SettingButtonLayout::Apply()
{
	for (const engine::Ref<Item>& item : m_TouchItems)
	{
		item->SaveSettings();
	}
	Controlls::m_Fire2Button.SetValue(m_Fire2ButtonToogleButton->m_IsEnabled);
	Settings::SettingsManager::Save();
	UiManager::PlaySound(GlobalStrings::SoundMenuEnter);
	Holder().SetActive(false);
}

void SettingButtonLayout::Back()
{
	UiManager::PlaySound(GlobalStrings::SoundMenuExit);
	Holder().SetActive(false);
}

void SettingButtonLayout::SetFire2ButtonEnable()
{
	m_Fire2ButtonToogleButton->m_IsEnabled = !m_Fire2ButtonToogleButton->m_IsEnabled;
	Fire2ButtonOnOnValueChanged(m_Fire2ButtonToogleButton->m_IsEnabled);
	m_Fire2ButtonToogleButton->SetUpButton(0.0f);
}

void SettingButtonLayout::Fire2ButtonOnOnValueChanged(bool inIsOn)
{
	if (!m_Fire2TCI)
	{
		return;
	}
	m_Fire2TCI->SetActive(inIsOn);
	if (!inIsOn && m_SelectedItem)
	{
		m_SelectedItem->Deselect();
		m_SelectedItem = nullptr;
	}
}

} // namespace NewMenus::MenuSettings
