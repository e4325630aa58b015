#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Matrix4.h"

#include <memory>
#include <vector>

namespace engine
{

class Material;

// Projective texture (decal projector): projects its material's texture onto everything in front of it, such as blob
// shadows and marks on walls.
class Projector final : public Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	const std::shared_ptr<engine::Material>& Material() const { return m_Material; }
	void SetMaterial(std::shared_ptr<engine::Material> inMaterial) { m_Material = std::move(inMaterial); }

	float FieldOfView() const { return m_FieldOfView; }
	void SetFieldOfView(float inDegrees) { m_FieldOfView = inDegrees; }
	float NearPlane() const { return m_NearPlane; }
	void SetNearPlane(float inDistance) { m_NearPlane = inDistance; }
	float FarPlane() const { return m_FarPlane; }
	void SetFarPlane(float inDistance) { m_FarPlane = inDistance; }
	float Aspect() const { return m_Aspect; }
	void SetAspect(float inAspect) { m_Aspect = inAspect; }
	bool IsOrthographic() const { return m_IsOrthographic; }
	void SetOrthographic(bool inIsOrthographic) { m_IsOrthographic = inIsOrthographic; }
	// Half the height of an orthographic projection.
	float OrthographicSize() const { return m_OrthographicSize; }
	void SetOrthographicSize(float inSize) { m_OrthographicSize = inSize; }
	// Bit mask of the layers that it does not affect.
	int IgnoredLayers() const { return m_IgnoredLayers; }

	Matrix4 WorldToPicture() const;

	// All enabled projectors, unsorted.
	static const std::vector<Projector*>& All();

	static void Describe(TypeDescription& outType);

private:
	std::shared_ptr<engine::Material> m_Material;
	float m_FieldOfView = 60.0f;
	float m_NearPlane = 0.1f;
	float m_FarPlane = 10.0f;
	float m_Aspect = 1.0f;
	bool m_IsOrthographic = false;
	float m_OrthographicSize = 1.0f;
	int m_IgnoredLayers = 0;
};

} // namespace engine
