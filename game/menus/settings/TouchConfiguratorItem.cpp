#include "game/menus/settings/TouchConfiguratorItem.h"

#include "engine/core/Fields.h"
#include "engine/core/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiRect.h"
#include "game/menus/widgets/Draggable.h"
#include "game/menus/widgets/UiTools.h"

#include <algorithm>

namespace Ui::MainMenu::Options
{

using Common::Draggable;
namespace UiTools = Common::UiTools;

namespace
{

const engine::Registration<TouchConfiguratorItem> TOUCH_CONFIGURATOR_ITEM("TouchConfiguratorItem");

} // namespace

engine::Canvas& TouchConfiguratorItem::Canvas()
{
	if (!m_Canvas)
	{
		m_Canvas = engine::Canvas::Find(Holder())->RootCanvas();
	}
	return *m_Canvas;
}

void TouchConfiguratorItem::EnsureInit()
{
	if (m_Init)
	{
		return;
	}
	m_Init = true;
	m_Rect = engine::UiRect::Get(Holder());
	m_Draggable = GetComponent<Draggable>();
	m_SelectedObject = engine::SceneObject::Create("Selected", &Holder());
	FillHolder(*m_SelectedObject);
	m_SelectedObject->AddComponent<engine::Image>();
	// Looks like the button in a match, but can be dragged.
	m_Look = engine::Template::Load("HUD/TouchButton").Instantiate(&Holder());
	FillHolder(*m_Look);
	engine::SceneObject& picture = *m_Look->Find("Place/Picture");
	picture.GetComponent<engine::Image>()->SetPointerTarget(true);
	m_Sprite = picture.Find("Sign")->GetComponent<engine::Image>();
	m_SelectedObject->SetActive(false);
}

void TouchConfiguratorItem::FillHolder(engine::SceneObject& outObject)
{
	outObject.SetParent(&Holder(), engine::KeepPose::Reset);
	outObject.SetLayer(Holder().Layer());
	engine::UiRect& area = engine::UiRect::Get(outObject);
	area.SetAnchors({0.0f, 0.0f}, {1.0f, 1.0f});
	area.SetOffsetMin({});
	area.SetOffsetMax({});
}

void TouchConfiguratorItem::HandleDestroyed()
{
	m_RequestHolder.CleanUpAndAssign(nullptr);
	m_RequestHolderWhite.CleanUpAndAssign(nullptr);
}

void TouchConfiguratorItem::Deselect()
{
	if (m_LastSelected == this)
	{
		m_SelectedObject->SetActive(false);
		m_LastSelected = nullptr;
	}
}

void TouchConfiguratorItem::HandlePointerDown(const engine::PointerEvent&)
{
	OnPress();
}

void TouchConfiguratorItem::OnPress()
{
	if (!m_IsActive || m_LastSelected == this)
	{
		return;
	}
	if (m_LastSelected)
	{
		m_LastSelected->m_SelectedObject->SetActive(false);
	}
	m_SelectedObject->SetActive(true);
	m_LastSelected = this;
	OnSelected(*this);
}

void TouchConfiguratorItem::SetDescriptor(Descriptor& inDescriptor)
{
	EnsureInit();
	m_Original = &inDescriptor;
	m_Current.emplace(inDescriptor);
	StartTask(LoadPictures());
}

// The screen may have been closed before the images were loaded.
void TouchConfiguratorItem::HandleEnabled()
{
	if (m_Current && !m_IconLoaded)
	{
		StartTask(LoadPictures());
	}
}

void TouchConfiguratorItem::ShowIcon(bool inIsShown)
{
	m_Look->SetActive(inIsShown);
}

engine::Task TouchConfiguratorItem::LoadPictures()
{
	ShowIcon(false);
	const engine::TaskHandle ring = StartTask(SpriteLoader::LoadTouchIconSprite(
	    m_SelectedObject->GetComponent<engine::Image>(), m_RequestHolderWhite, "whiteCircle"));
	const engine::TaskHandle sign =
	    StartTask(SpriteLoader::LoadTouchIconSprite(m_Sprite, m_RequestHolder, m_Original->SpriteId()));
	co_await ring;
	co_await sign;
	m_IconLoaded = true;
	ShowIcon(m_IsActive);
	UpdateVisualValues();
}

void TouchConfiguratorItem::UpdateVisualValues()
{
	const engine::Vector2 place = m_Current->Position();
	Holder().SetLocalPosition(UiTools::ViewportPointToWorld(Canvas(), {place.X, place.Y, 0.0f}));
	const float size = Canvas().Area().Size().Y * m_Current->Size();
	m_Rect->SetSize({size, size});
	m_Draggable->SetScaledPosition();
}

void TouchConfiguratorItem::UpdateDataValues()
{
	m_Draggable->SetScaledPosition();
	const engine::Vector3 place = UiTools::WorldPointToViewportPoint(Canvas(), Holder().LocalPosition());
	m_Current->SetPosition({place.X, place.Y});
	m_Current->SetSize(std::max(m_Rect->Size().Y / Canvas().Area().Size().Y, MinimalScale));
}

void TouchConfiguratorItem::SaveSettings()
{
	UpdateDataValues();
	m_Original->CopyValues(*m_Current);
}

void TouchConfiguratorItem::ResetSettings()
{
	m_Current.emplace(*m_Original);
	UpdateVisualValues();
}

void TouchConfiguratorItem::SetActive(bool inIsActive)
{
	m_IsActive = inIsActive;
	ShowIcon(m_IconLoaded && inIsActive);
	m_Draggable->SetEnabled(inIsActive);
	if (!inIsActive)
	{
		Deselect();
	}
}

} // namespace Ui::MainMenu::Options
