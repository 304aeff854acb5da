/** Some servers put blanks and quotation marks around an address. */
export const unquoted = (address: string): string => address.replace(/^[\s"'`]+|[\s"'`]+$/g, "");
