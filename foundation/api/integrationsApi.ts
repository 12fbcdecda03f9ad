// Connects external storage, such as Google Drive, with the account.
import { getPlatformCode } from '~/foundation/config/platformInfo';
import { httpClient } from '~/foundation/http/httpClient';
import { useApiRequest } from '~/foundation/http/useApiRequest';

/** A storage provider that the user can connect, with the rights that the client can request. */
export interface IntegrationConfig {
  provider: string;
  title?: string;
  /** A request for access sends `key`. `scope` is the provider's own name for the same right. */
  scopes: { key: string; scope: string; title?: string; description?: string }[];
}

/** A storage provider that is connected with the account. */
export interface IntegrationStatus {
  provider: string;
  email?: string;
  scopes: string[];
}

interface IntegrationFile {
  provider: string;
  fileId: string;
  fileName: string;
  mimeType: string;
}

const getConfig = () => httpClient.getData<IntegrationConfig[]>('/integrations/config');
/** Returns a function that loads the storage providers which the user can connect, and the state of its request. */
export const useIntegrationsConfig = () => useApiRequest(getConfig);

/** Loads the storage providers that are connected with the account. */
export const getIntegrations = async () =>
  (await httpClient.getData<{ providers: IntegrationStatus[] }>('/integrations/status')).providers;
/** Returns a function that loads the connected storage providers, and the state of its request. */
export const useIntegrationsStatus = () => useApiRequest(getIntegrations);

/**
 * Loads the address of the provider's page on which the user gives access. That page opens in this browser tab, instead
 * of our page.
 */
const getAuthUrl = ({ provider, scopeKeys }: { provider: string; scopeKeys: string[] }) =>
  httpClient.postData<{ url: string }>(`/integrations/${provider}/auth-url`, { scopeKeys });
/** Returns a function that loads the address of the page where the user gives access, and the state of its request. */
export const useIntegrationAuthUrl = () => useApiRequest(getAuthUrl);

const disconnect = (provider: string) => httpClient.deleteData(`/integrations/${provider}`);
/** Returns a function that disconnects a storage provider from the account, and the state of its request. */
export const useDisconnectIntegration = () => useApiRequest(disconnect);

/** Lets the service read a file from the user's cloud drive. Resolves with the file's text. */
export const processDriveFile = ({ provider, fileId, fileName, mimeType }: IntegrationFile) => {
  const body = { provider, fileId, fileName, mimeType, from: getPlatformCode() };
  return httpClient.postData<{ text: string; fileId: string }>('/integrations/files/process', body);
};

/** Loads the token with which the client opens Google Drive's file picker. */
export const getDriveToken = () => httpClient.getData<{ accessToken: string }>('/integrations/google/token');
