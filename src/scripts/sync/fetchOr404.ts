import { ApiError, isPassing } from "../../api/ApiError";
import { getEveryProject } from "../../api/scripts/projects";

/**
 * Servers refuse an unknown project in different ways. If their list lacks the project too, the refusal
 * becomes a 404.
 */
export async function fetchOr404<Answer>(
  projectId: string,
  call: (id: string) => Promise<Answer>,
): Promise<Answer> {
  try {
    return await call(projectId);
  } catch (failure) {
    if (!(failure instanceof ApiError) || isPassing(failure) || failure.status === 404)
      throw failure;
    const isListed = (await getEveryProject()).some(({ id }) => id === projectId);
    throw isListed ? failure : new ApiError(failure.message, 404);
  }
}
