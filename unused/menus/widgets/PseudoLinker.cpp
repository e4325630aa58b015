#include "unused/menus/widgets/PseudoLinker.h"

#include "engine/core/Fields.h"
#include "engine/ui/UiRect.h"

namespace Ui::Common
{

namespace
{

const engine::Registration<PseudoLinker> PSEUDO_LINKER("PseudoLinker");

} // namespace

void PseudoLinker::HandleUpdate()
{
	if (m_TargetTransform)
	{
		m_TargetTransform->Holder().SetPosition(Holder().Position());
	}
}

void PseudoLinker::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TargetTransform", &PseudoLinker::m_TargetTransform);
}

} // namespace Ui::Common
