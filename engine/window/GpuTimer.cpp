#include "engine/window/GpuTimer.h"

namespace engine
{

void GpuTimer::Begin()
{
	static const bool canMeasure = epoxy_has_gl_extension("GL_EXT_disjoint_timer_query");
	GLuint hasResult = GL_FALSE;
	if (m_State == State::Waiting)
	{
		glGetQueryObjectuiv(m_Query.Name(), GL_QUERY_RESULT_AVAILABLE, &hasResult);
	}
	if (hasResult != GL_FALSE)
	{
		GLuint64 nanoseconds = 0;
		glGetQueryObjectui64vEXT(m_Query.Name(), GL_QUERY_RESULT, &nanoseconds);
		// After a change of the GPU's clock rate, for example, the result is meaningless.
		GLint isDisjoint = GL_FALSE;
		glGetIntegerv(GL_GPU_DISJOINT_EXT, &isDisjoint);
		m_Milliseconds = isDisjoint == GL_FALSE ? static_cast<double>(nanoseconds) / 1e6 : m_Milliseconds;
		m_State = State::Ready;
	}
	if (canMeasure && m_State == State::Ready)
	{
		glBeginQuery(GL_TIME_ELAPSED_EXT, m_Query.Name());
		m_State = State::Measuring;
	}
}

void GpuTimer::End()
{
	if (m_State == State::Measuring)
	{
		glEndQuery(GL_TIME_ELAPSED_EXT);
		m_State = State::Waiting;
	}
}

} // namespace engine
