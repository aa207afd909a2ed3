/** The path prefixes of the servers' services. */
export const services = {
  DEFAULT: '/ai-voice',
  SAAS: '/saas',
  AUTH: '/api',
  OTHER: 'other',
  PROJECT: '/project',
  SHORTLINK: '/shorturl',
  MEDIA: '/media',
  FILE: '/file',
  RESOURCES: '/resources',
  DIZEV: '/dizev',
  CUSTOMER: '/customer',
  LUMEN: '/lumen',
  AIAGENT: '/ai-agent',
} as const
