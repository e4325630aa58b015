#include "engine/render/Projector.h"

#include "engine/core/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/RunningList.h"

namespace engine
{

namespace
{
const Registration<Projector> PROJECTOR_REGISTRATION("Projector");
RunningList<Projector> g_RunningProjectors;
} // namespace

void Projector::HandleEnabled()
{
	g_RunningProjectors.Add(*this);
}

void Projector::HandleDisabled()
{
	g_RunningProjectors.Remove(*this);
}

const std::vector<Projector*>& Projector::All()
{
	return g_RunningProjectors.All();
}

Matrix4 Projector::WorldToPicture() const
{
	const Matrix4 view = Matrix4::FromPose(Holder().Position(), Holder().Rotation(), Vector3::One()).Inverse();
	const Matrix4 projection = m_IsOrthographic
	                               ? Matrix4::Orthographic(m_OrthographicSize, m_Aspect, m_NearPlane, m_FarPlane)
	                               : Matrix4::Perspective(m_FieldOfView, m_Aspect, m_NearPlane, m_FarPlane);
	return projection * view;
}

void Projector::Describe(TypeDescription& outType)
{
	outType.Field("Material", &Projector::m_Material);
	outType.Field("FieldOfView", &Projector::m_FieldOfView);
	outType.Field("NearPlane", &Projector::m_NearPlane);
	outType.Field("FarPlane", &Projector::m_FarPlane);
	outType.Field("Aspect", &Projector::m_Aspect);
	outType.Field("IsOrthographic", &Projector::m_IsOrthographic);
	outType.Field("OrthographicSize", &Projector::m_OrthographicSize);
	outType.Field("IgnoredLayers", &Projector::m_IgnoredLayers);
}

} // namespace engine
