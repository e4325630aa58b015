#include "engine/ui/Dropdown.h"

#include "engine/core/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Toggle.h"

#include <algorithm>

namespace engine
{

namespace
{

const Registration<Dropdown> DROPDOWN_REGISTRATION("Dropdown");

// Sorting order above everything else on the screen.
constexpr int LIST_ORDER = 900;

void PutOnTop(SceneObject& inObject, int inOrder)
{
	auto* canvas = inObject.GetComponent<Canvas>();
	canvas = canvas != nullptr ? canvas : &inObject.AddComponent<Canvas>();
	canvas->SetOverridesSorting(true);
	canvas->SetSortingOrder(inOrder);
}

} // namespace

void Dropdown::HandleCreated()
{
	if (m_List)
	{
		m_List->SetActive(false);
	}
	SetOptions(std::move(m_Options));
}

void Dropdown::HandleDisabled()
{
	Close();
	Selectable::HandleDisabled();
}

void Dropdown::SetOptions(std::vector<std::string> inOptions)
{
	m_Options = std::move(inOptions);
	Close();
	m_Value = std::clamp(m_Value, 0, std::max(static_cast<int>(m_Options.size()) - 1, 0));
	ShowCaption();
}

void Dropdown::RemoveOption(int inIndex)
{
	if (inIndex >= 0 && inIndex < static_cast<int>(m_Options.size()))
	{
		std::vector<std::string> options = std::move(m_Options);
		options.erase(options.begin() + inIndex);
		SetOptions(std::move(options));
	}
}

void Dropdown::SetValue(int inIndex)
{
	Change(inIndex, true);
}

void Dropdown::SetValueSilently(int inIndex)
{
	Change(inIndex, false);
}

void Dropdown::Change(int inIndex, bool inNotifies)
{
	const int index = std::clamp(inIndex, 0, std::max(static_cast<int>(m_Options.size()) - 1, 0));
	if (index == m_Value)
	{
		return;
	}
	m_Value = index;
	ShowCaption();
	if (inNotifies)
	{
		OnValueChanged(index);
		UiAction::RunAll(m_Changed);
	}
}

void Dropdown::ShowCaption()
{
	if (m_Caption)
	{
		m_Caption->SetText(m_Options.empty() ? std::string() : m_Options[static_cast<std::size_t>(m_Value)]);
	}
}

void Dropdown::Open()
{
	const Canvas* canvas = Canvas::Find(Holder());
	if (IsOpen() || !m_List || !m_Row || canvas == nullptr || m_Options.empty() || !CanInteract())
	{
		return;
	}
	// Covers the whole screen, so that a press beside the list closes it and does nothing else.
	SceneObject& blocker = SceneObject::Create("Dropdown", &canvas->RootCanvas().Holder());
	blocker.SetParent(blocker.Parent(), KeepPose::Reset);
	m_Blocker = blocker;
	UiRect& area = UiRect::Get(blocker);
	area.SetAnchors({0.0f, 0.0f}, {1.0f, 1.0f});
	area.SetSizeDelta({});
	PutOnTop(blocker, LIST_ORDER - 1);
	blocker.AddComponent<Image>().SetAlpha(0.0f);
	auto& beside = blocker.AddComponent<Button>();
	beside.OnClicked.Add(this, &Dropdown::Close);
	KeyDirections none; // keys stay in the list
	none.Mode = NavigationMode::None;
	beside.SetNavigation(none);

	PutOnTop(*m_List, LIST_ORDER);
	m_List->SetActive(true);
	for (int i = 0; i < static_cast<int>(m_Options.size()); ++i)
	{
		AddRow(i);
	}
	Layout::Rebuild(*m_List);
}

void Dropdown::AddRow(int inIndex)
{
	SceneObject* row = m_Row.Instantiate(m_RowParent ? m_RowParent.Get() : m_List.Get());
	m_Rows.emplace_back(row);
	if (auto* label = row->GetComponentInChildren<Label>())
	{
		label->SetText(m_Options[static_cast<std::size_t>(inIndex)]);
	}
	const auto choose = [self = Ref<Dropdown>(this), inIndex] {
		if (self)
		{
			self->Close();
			self->SetValue(inIndex);
		}
	};
	if (auto* button = row->GetComponentInChildren<Button>())
	{
		button->OnClicked.Add(choose);
	}
	else if (auto* toggle = row->GetComponentInChildren<Toggle>())
	{
		toggle->SetOn(inIndex == m_Value);
		toggle->OnValueChanged.Add([choose](bool) { choose(); });
	}
	if (auto* element = row->GetComponentInChildren<Selectable>(); element != nullptr && inIndex == m_Value)
	{
		element->Select();
	}
}

void Dropdown::Close()
{
	if (!m_Blocker)
	{
		return;
	}
	for (const Ref<SceneObject>& row : std::exchange(m_Rows, {}))
	{
		if (row)
		{
			row->SetActive(false);
			row->Destroy();
		}
	}
	if (m_List)
	{
		m_List->SetActive(false);
	}
	m_Blocker->SetActive(false);
	m_Blocker->Destroy();
	m_Blocker = nullptr;
	if (IsRunning())
	{
		Select();
	}
}

bool Dropdown::CloseAny()
{
	for (Selectable* thing : AllRunning())
	{
		if (auto* list = dynamic_cast<Dropdown*>(thing); list != nullptr && list->IsOpen())
		{
			list->Close();
			return true;
		}
	}
	return false;
}

void Dropdown::HandlePointerClick(const PointerEvent& inEvent)
{
	if (inEvent.Button == PointerButton::Left)
	{
		HandleSubmit();
	}
}

void Dropdown::HandleSubmit()
{
	IsOpen() ? Close() : Open();
}

void Dropdown::Describe(TypeDescription& outType)
{
	Selectable::Describe(outType);
	outType.Field("Options", &Dropdown::m_Options);
	outType.Field("Value", &Dropdown::m_Value);
	outType.Field("Caption", &Dropdown::m_Caption);
	outType.Field("List", &Dropdown::m_List);
	outType.Field("Row", &Dropdown::m_Row);
	outType.Field("RowParent", &Dropdown::m_RowParent);
	outType.Field("Changed", &Dropdown::m_Changed);
}

} // namespace engine
