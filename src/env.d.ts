/// <reference types="vite/client" />
/// <reference types="vant" />

interface ImportMetaEnv {
  readonly VITE_HOST?: string
  readonly VITE_PROTOCOL?: string
  readonly VITE_STATIC_PATH?: string
  readonly VITE_WEB_HOST?: string
  readonly VITE_EDITION?: string
  readonly VITE_CHAT_SERVER?: string
  readonly VITE_UPLOAD_ADDRESS?: string
  readonly VITE_IMAGE_HOST?: string
  readonly VITE_BULK_PUBLISHER?: string
  readonly VITE_APP_POSTER?: string
  readonly VITE_FARM_SHOP_PICTURE?: string
  readonly VITE_EAR_TAG_HOST?: string
  readonly VITE_DEVICE_TOKEN_HOST?: string
  readonly VITE_DEVICE_HOST?: string
  readonly VITE_DEVICE_ACCOUNT?: string
  readonly VITE_DEVICE_SERVICE?: string
  readonly VITE_DEVICE_KEY?: string
  readonly VITE_MINI_PROGRAM?: string
  readonly VITE_MAP_KEY?: string
  readonly VITE_MAP_TILES?: string
  readonly VITE_SITE_NAME?: string
  readonly VITE_POINTS_COUNTER?: string
  readonly VITE_INSTITUTE_NAME?: string
  readonly VITE_INSTITUTE_CONTACT?: string
  readonly VITE_INSTITUTE_PHONE?: string
  readonly VITE_INSTITUTE_EMAIL?: string
  readonly VITE_INSTITUTE_ADDRESS?: string
  readonly VITE_PICKUP_SHOP?: string
  readonly VITE_GENE_LABORATORY?: string
  readonly VITE_PUSH_SOUND?: string
  readonly VITE_HOTLINE?: string
  readonly VITE_WECOM_CORPORATION?: string
  readonly VITE_WECOM_CHAT?: string
  readonly VITE_SIDE_HOST?: string
  readonly VITE_APP_LINK?: string
  readonly VITE_ANDROID_STORE?: string
  readonly VITE_APPLE_STORE?: string
  readonly VITE_FIRST_PASSWORD?: string
  readonly VITE_VOUCHER_RESERVE_END?: string
  readonly VITE_VOUCHER_DRAW_END?: string
}
