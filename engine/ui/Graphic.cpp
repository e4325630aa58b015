/*
 * Registers a drawable element with its rectangle while it is enabled, and keeps its colour and
 * its tint. A colour change marks the mesh for rebuilding; a tint change does not, because the
 * canvas applies the tint. Setting and fading the tint share one tween, so the latest call wins.
 */
#include "engine/ui/Graphic.h"

#include "engine/core/Fields.h"
#include "engine/render/Material.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiMesh.h"
#include "engine/ui/UiRect.h"

namespace engine
{

Graphic::Graphic() : m_Mesh(std::make_unique<UiMesh>())
{
}

Graphic::~Graphic() = default;

void Graphic::HandleEnabled()
{
	Area().m_Parts.Graphic = this;
}

void Graphic::HandleDisabled()
{
	// Another graphic may have entered itself here in the meantime; its entry must stay.
	engine::Graphic*& shown = Area().m_Parts.Graphic;
	shown = shown == this ? nullptr : shown;
}

void Graphic::SetColor(const engine::Color& inColor)
{
	if (!(m_Color == inColor))
	{
		m_Color = inColor;
		MarkChanged();
	}
}

void Graphic::SetAlpha(float inAlpha)
{
	SetColor({m_Color.R, m_Color.G, m_Color.B, inAlpha});
}

void Graphic::SetTint(const engine::Color& inTint)
{
	m_Fade.Stop();
	m_Tint = inTint;
}

void Graphic::FadeTint(const engine::Color& inTint, double inSeconds, bool inIsScaled)
{
	m_Fade.Stop();
	if (inSeconds <= 0.0 || m_Tint == inTint)
	{
		m_Tint = inTint;
		return;
	}
	m_Fade = Tween::Colors(m_Tint, inTint, inSeconds, [this](const engine::Color& inColor) { m_Tint = inColor; });
	m_Fade.SetTarget(*this).SetEase(Ease::Linear);
	if (!inIsScaled)
	{
		m_Fade.SetUnscaled();
	}
}

void Graphic::FadeAlpha(float inAlpha, double inSeconds, bool inIsScaled)
{
	// Red, green and blue are taken as they are now, so a colour fade in progress stops at its
	// intermediate colour.
	FadeTint({m_Tint.R, m_Tint.G, m_Tint.B, inAlpha}, inSeconds, inIsScaled);
}

UiRect& Graphic::Area() const
{
	return UiRect::Get(Holder());
}

Canvas* Graphic::Canvas() const
{
	return engine::Canvas::Find(Holder());
}

void Graphic::Describe(TypeDescription& outType)
{
	outType.Field("Color", &Graphic::m_Color);
	outType.Field("Material", &Graphic::m_Material);
	outType.Field("IsPointerTarget", &Graphic::m_IsPointerTarget);
}

} // namespace engine
