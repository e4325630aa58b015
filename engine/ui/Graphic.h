#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UiColor.h"

#include <cstdint>
#include <memory>

namespace engine
{

class Canvas;
class Material;
class UiMesh;
class UiRect;

// Visible UI element: a canvas draws it in its rectangle.
class Graphic : public Component
{
public:
	Graphic();
	~Graphic() override;

	// Overrides must call these.
	void HandleEnabled() override;
	void HandleDisabled() override;

	const engine::Color& Color() const { return m_Color; }
	void SetColor(const engine::Color& inColor);
	float Alpha() const { return m_Color.A; }
	void SetAlpha(float inAlpha);
	// nullptr for plain drawing. Of a material, only the shader's blending and "_Grey" (desaturation) are used.
	const std::shared_ptr<engine::Material>& Material() const { return m_Material; }
	void SetMaterial(std::shared_ptr<engine::Material> inMaterial) { m_Material = std::move(inMaterial); }
	// Whether it receives pointers, or what is behind it.
	bool IsPointerTarget() const { return m_IsPointerTarget; }
	void SetPointerTarget(bool inIsTarget) { m_IsPointerTarget = inIsTarget; }

	// Multiplied with the colour. Buttons show their states with it.
	const engine::Color& Tint() const { return m_Tint; }
	void SetTint(const engine::Color& inTint);
	// In unscaled time, unless `inIsScaled` is set.
	void FadeTint(const engine::Color& inTint, double inSeconds, bool inIsScaled = false);
	void FadeAlpha(float inAlpha, double inSeconds, bool inIsScaled = false);

	UiRect& Area() const;
	engine::Canvas* Canvas() const;

	// Adds its triangles in the coordinates of its rectangle. The canvas applies the tint.
	virtual void BuildMesh(UiMesh& outMesh) = 0;
	// Call it after every change but the rectangle's size, so that the canvas rebuilds the mesh.
	void MarkChanged() { m_IsChanged = true; }
	// Size for size fitters and layout groups, unless a LayoutElement sets another.
	virtual Vector2 PreferredSize() { return {}; }

	static void Describe(TypeDescription& outType);

protected:
	// Text is sharp only on whole pixels.
	virtual bool SnapsToPixels() const { return false; }

private:
	friend class CanvasBuilder;

	UiColor m_Color;
	engine::Color m_Tint;
	std::shared_ptr<engine::Material> m_Material;
	bool m_IsPointerTarget = true;
	Tween m_Fade;

	bool m_IsChanged = true;
	std::unique_ptr<UiMesh> m_Mesh; // cached for this area and scale:
	Rect m_MeshArea;
	float m_MeshScale = 0.0f;
};

} // namespace engine
