#include "unused/presentation/sectors/SectorMarkers.h"

#include "engine/core/Fields.h"
#include "engine/render/Renderer.h"
#include "game/presentation/sectors/Sector.h"

namespace
{
const engine::Registration<PointerToSceneObject> POINTER_REGISTRATION("PointerToSceneObject");
const engine::Registration<SharedBox_Wrapper> SHARED_BOX_REGISTRATION("SharedBox_Wrapper");
} // namespace

void PointerToSceneObject::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Pointer", &PointerToSceneObject::m_Pointer);
}

void SharedBox::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SharedForSectors", &SharedBox::m_SharedForSectors);
	outType.Field("m_MeshRenderers", &SharedBox::m_MeshRenderers);
	outType.Field("m_ExclusiveForListedSectors", &SharedBox::m_ExclusiveForListedSectors);
	outType.Field("m_DrawGizmo", &SharedBox::m_DrawGizmo);
}

void SharedBox_Wrapper::Describe(engine::TypeDescription& outType)
{
	SharedBox::Describe(outType);
	outType.Field("m_Color", &SharedBox_Wrapper::m_Color);
}
