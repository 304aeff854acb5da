import { ApiError, isPassing } from "../../api/ApiError";
import { getEveryProject } from "../../api/scripts/projects";

/** Each server refuses an unknown project in its own way. It is a 404 here when the list lacks it too. */
export async function askFor<Answer>(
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
