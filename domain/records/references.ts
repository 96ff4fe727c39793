/** The enterprise that owns a record. */
export interface EnterpriseRef {
  enterprise_id: number;
  enterprise_name: string;
  short_name: string;
}

/** A coded value as records store it; pages show its translation. */
export interface LookupRef {
  lookup_id: number;
  lookup_name: string;
  description?: string;
}

/** Who made or last changed a record. */
export interface PersonRef {
  _id: number;
  user_profile_id: number;
  user_id: number;
  f_name: string;
  l_name: string;
  user_image_path?: string;
  user_image_name?: string;
}

/** What a `person()` field stores. */
export interface NamedPerson {
  user_profile_id: number;
  f_name: string;
  l_name: string;
}

/** What the server adds to every record. */
export interface StoredRecord {
  _id: number;
  createdAt: string;
  updatedAt: string;
  created_by?: PersonRef;
  updated_by?: PersonRef;
}

export interface TenantRecord extends StoredRecord {
  enterprise: EnterpriseRef;
  is_enabled?: boolean;
}

/** One language's texts of a record. */
export interface LanguageTranslationEntry {
  _id?: number;
  language: { language_id: number; language_name: string; language_code: string };
  is_enabled: boolean;
  updatedAt?: string;
  updated_by?: PersonRef;
  [text: string]: unknown;
}
