#include "game/menus/widgets/ComboBox.h"

#include "engine/core/Fields.h"
#include "engine/input/Input.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/menus/widgets/UiTools.h"

namespace Ui::Common
{

namespace
{
const engine::Registration<ComboBox> COMBO_BOX_REGISTRATION("ComboBox");
} // namespace

void ComboBox::HandleStarted()
{
	StartTask(MoveList());
}

engine::Task ComboBox::MoveList()
{
	co_await engine::NextFrame();
	engine::SceneObject& list = m_Panel->Holder();
	m_OriginalPosition = list.LocalPosition();
	m_OriginalParent = list.Parent();
	list.SetParent(&m_TargetTransform->Holder(), engine::KeepPose::World);
	ShowPopUp(false);
}

void ComboBox::HandleUpdate()
{
	if (m_IsShown && engine::UiManager::IsBackPressed())
	{
		ShowPopUp(false);
		SelectButtonIn(Holder());
	}
	if (m_IsShown && IsPressedOutside())
	{
		ShowPopUp(false);
	}
	if (m_OriginalParent && m_Panel)
	{
		m_Panel->Holder().SetPosition(m_OriginalParent->TransformPoint(m_OriginalPosition));
	}
}

bool ComboBox::IsPressedOutside() const
{
	if (!UiTools::IsNewTap(false))
	{
		return false;
	}
	const std::vector<engine::Touch>& touches = engine::Input::Touches();
	const engine::SceneObject* pressed =
	    engine::EventSystem::FindAt(touches.empty() ? engine::Input::MousePosition() : touches.front().Position);
	return pressed == nullptr || (!pressed->IsInSubtreeOf(Holder()) && !pressed->IsInSubtreeOf(m_Panel->Holder()));
}

void ComboBox::SelectButtonIn(engine::SceneObject& inObject)
{
	if (auto* button = inObject.GetComponentInChildren<engine::Button>())
	{
		button->Select();
	}
}

void ComboBox::ShowPopUp(bool inIsShown)
{
	if (m_IsShown == inIsShown)
	{
		return;
	}
	m_IsShown = inIsShown;
	m_Panel->Holder().SetActive(inIsShown);
	if (inIsShown)
	{
		SelectButtonIn(m_Panel->Holder());
	}
}

void ComboBox::AddItems(const std::vector<std::string>& inTexts, const ItemCallback& inCallback)
{
	CreateNavigation(CreateItems(inTexts, inCallback));
}

std::vector<engine::Button*> ComboBox::CreateItems(const std::vector<std::string>& inTexts,
                                                   const ItemCallback& inCallback)
{
	std::vector<engine::Button*> buttons;
	for (std::size_t i = 0; i < inTexts.size(); ++i)
	{
		engine::SceneObject* item = m_Item.Instantiate(&m_ItemContainer->Holder());
		item->GetComponentInChildren<engine::Label>(true)->SetText(inTexts[i]);
		auto* button = item->GetComponentInChildren<engine::Button>(true);
		button->OnClicked.Add([self = engine::Ref<ComboBox>(this), index = static_cast<int>(i), inCallback] {
			if (self)
			{
				self->OnItemClicked(index);
			}
			if (inCallback)
			{
				inCallback(index);
			}
		});
		buttons.push_back(button);
	}
	m_Items.insert(m_Items.end(), inTexts.begin(), inTexts.end());
	return buttons;
}

void ComboBox::CreateNavigation(const std::vector<engine::Button*>& inButtons)
{
	for (std::size_t i = 0; i < inButtons.size(); ++i)
	{
		engine::KeyDirections navigation;
		navigation.Mode = engine::NavigationMode::Explicit;
		navigation.Up = i > 0 ? inButtons[i - 1] : nullptr;
		navigation.Down = i + 1 < inButtons.size() ? inButtons[i + 1] : nullptr;
		inButtons[i]->SetNavigation(std::move(navigation));
	}
}

void ComboBox::OnItemClicked(int inIndex)
{
	m_SelectedItem = m_Items.at(static_cast<std::size_t>(inIndex));
	m_ComboBoxText->SetText(m_SelectedItem);
	OnSelectionChanged(m_SelectedItem);
	ShowPopUp(false);
	SelectButtonIn(Holder());
}

void ComboBox::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ComboBoxText", &ComboBox::m_ComboBoxText);
	outType.Field("m_Panel", &ComboBox::m_Panel);
	outType.Field("m_ItemContainer", &ComboBox::m_ItemContainer);
	outType.Field("m_TargetTransform", &ComboBox::m_TargetTransform);
	outType.Field("m_Item", &ComboBox::m_Item);
	outType.Operation("OnComboBoxClicked", &ComboBox::OnComboBoxClicked);
}

} // namespace Ui::Common
