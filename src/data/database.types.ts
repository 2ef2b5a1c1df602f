export type Json =
  | string
  | number
  | boolean
  | null
  | { [key: string]: Json | undefined }
  | Json[]

export type Database = {
  // Allows to automatically instantiate createClient with right options
  // instead of createClient<Database, { PostgrestVersion: 'XX' }>(URL, KEY)
  __InternalSupabase: {
    PostgrestVersion: "13"
  }
  public: {
    Tables: {
      albums: {
        Row: {
          category: string
          class_id: string | null
          cover_photo_url: string | null
          created_at: string
          created_by: string
          id: string
          is_published: boolean
          level_id: string | null
          school_id: string
          student_id: string | null
          title: string
        }
        Insert: {
          category: string
          class_id?: string | null
          cover_photo_url?: string | null
          created_at?: never
          created_by: string
          id?: string
          is_published?: boolean
          level_id?: string | null
          school_id: string
          student_id?: string | null
          title: string
        }
        Update: {
          category?: never
          class_id?: never
          cover_photo_url?: string | null
          created_at?: never
          created_by?: never
          id?: never
          is_published?: never
          level_id?: never
          school_id?: never
          student_id?: never
          title?: string
        }
        Relationships: [
          {
            foreignKeyName: "albums_class_id_fkey"
            columns: ["school_id", "class_id"]
            isOneToOne: false
            referencedRelation: "classes"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "albums_created_by_fkey"
            columns: ["school_id", "created_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "albums_level_id_fkey"
            columns: ["school_id", "level_id"]
            isOneToOne: false
            referencedRelation: "levels"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "albums_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "albums_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      announcement_classes: {
        Row: {
          announcement_id: string
          class_id: string
          created_at: string
          id: string
        }
        Insert: {
          announcement_id?: never
          class_id?: never
          created_at?: never
          id?: never
        }
        Update: {
          announcement_id?: never
          class_id?: never
          created_at?: never
          id?: never
        }
        Relationships: [
          {
            foreignKeyName: "announcement_classes_announcement_id_fkey"
            columns: ["announcement_id"]
            isOneToOne: false
            referencedRelation: "announcements"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "announcement_classes_class_id_fkey"
            columns: ["class_id"]
            isOneToOne: false
            referencedRelation: "classes"
            referencedColumns: ["id"]
          },
        ]
      }
      announcement_replies: {
        Row: {
          announcement_id: string
          body: string
          created_at: string
          id: string
          parent_user_id: string
          school_id: string
          teacher_replied_at: string | null
          teacher_reply: string | null
        }
        Insert: {
          announcement_id: string
          body: string
          created_at?: never
          id?: string
          parent_user_id: string
          school_id: string
          teacher_replied_at?: never
          teacher_reply?: never
        }
        Update: {
          announcement_id?: never
          body?: never
          created_at?: never
          id?: never
          parent_user_id?: never
          school_id?: never
          teacher_replied_at?: never
          teacher_reply?: never
        }
        Relationships: [
          {
            foreignKeyName: "announcement_replies_announcement_id_fkey"
            columns: ["school_id", "announcement_id"]
            isOneToOne: false
            referencedRelation: "announcements"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "announcement_replies_parent_user_id_fkey"
            columns: ["school_id", "parent_user_id"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "announcement_replies_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      announcement_views: {
        Row: {
          announcement_id: string
          created_at: string
          id: string
          user_id: string
        }
        Insert: {
          announcement_id?: never
          created_at?: never
          id?: never
          user_id?: never
        }
        Update: {
          announcement_id?: never
          created_at?: never
          id?: never
          user_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "announcement_views_announcement_id_fkey"
            columns: ["announcement_id"]
            isOneToOne: false
            referencedRelation: "announcements"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "announcement_views_user_id_fkey"
            columns: ["user_id"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["id"]
          },
        ]
      }
      announcements: {
        Row: {
          allow_comments: boolean
          announcement_type: string
          attachment_urls: string[] | null
          author_id: string
          body: string
          cover_photo_url: string | null
          created_at: string
          id: string
          is_published: boolean
          published_at: string | null
          school_id: string
          scope_class_id: string | null
          title: string
          updated_at: string | null
        }
        Insert: {
          allow_comments?: never
          announcement_type?: never
          attachment_urls?: never
          author_id?: never
          body?: never
          cover_photo_url?: never
          created_at?: never
          id?: never
          is_published?: never
          published_at?: never
          school_id?: never
          scope_class_id?: never
          title?: never
          updated_at?: never
        }
        Update: {
          allow_comments?: never
          announcement_type?: never
          attachment_urls?: never
          author_id?: never
          body?: never
          cover_photo_url?: never
          created_at?: never
          id?: never
          is_published?: never
          published_at?: never
          school_id?: never
          scope_class_id?: never
          title?: never
          updated_at?: never
        }
        Relationships: [
          {
            foreignKeyName: "announcements_author_id_fkey"
            columns: ["school_id", "author_id"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "announcements_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "announcements_scope_class_id_fkey"
            columns: ["school_id", "scope_class_id"]
            isOneToOne: false
            referencedRelation: "classes"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      auto_invoice_runs: {
        Row: {
          created_at: string
          dry_run: boolean
          errors: NonNullable<Json>
          id: string
          invoices_created: number
          invoices_skipped: number
          open_children: string[]
          period: string
          school_id: string
          started_at: string
          status: string
          total_amount: number
          triggered_by: string | null
        }
        Insert: {
          created_at?: never
          dry_run?: never
          errors?: never
          id?: never
          invoices_created?: never
          invoices_skipped?: never
          open_children?: never
          period?: never
          school_id?: never
          started_at?: never
          status?: never
          total_amount?: never
          triggered_by?: never
        }
        Update: {
          created_at?: never
          dry_run?: never
          errors?: never
          id?: never
          invoices_created?: never
          invoices_skipped?: never
          open_children?: never
          period?: never
          school_id?: never
          started_at?: never
          status?: never
          total_amount?: never
          triggered_by?: never
        }
        Relationships: [
          {
            foreignKeyName: "auto_invoice_runs_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "auto_invoice_runs_triggered_by_fkey"
            columns: ["school_id", "triggered_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      cantine_menu_images: {
        Row: {
          created_at: string
          id: string
          image_url: string
          school_id: string
          updated_at: string | null
          uploaded_by: string | null
          week_start: string
        }
        Insert: {
          created_at?: never
          id?: never
          image_url: string
          school_id: string
          updated_at?: string | null
          uploaded_by?: string | null
          week_start: string
        }
        Update: {
          created_at?: never
          id?: never
          image_url?: string
          school_id?: string
          updated_at?: string | null
          uploaded_by?: string | null
          week_start?: string
        }
        Relationships: [
          {
            foreignKeyName: "cantine_menu_images_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "cantine_menu_images_uploaded_by_fkey"
            columns: ["school_id", "uploaded_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      classes: {
        Row: {
          capacity: number | null
          created_at: string
          id: string
          level_id: string
          name: string
          school_id: string
          school_year_id: string
        }
        Insert: {
          capacity?: number | null
          created_at?: never
          id?: string
          level_id: string
          name: string
          school_id: string
          school_year_id: string
        }
        Update: {
          capacity?: number | null
          created_at?: never
          id?: never
          level_id?: string
          name?: string
          school_id?: never
          school_year_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "classes_level_id_fkey"
            columns: ["school_id", "level_id"]
            isOneToOne: false
            referencedRelation: "levels"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "classes_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "classes_school_year_id_fkey"
            columns: ["school_id", "school_year_id"]
            isOneToOne: false
            referencedRelation: "school_years"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      contracts: {
        Row: {
          content_snapshot: NonNullable<Json>
          created_at: string
          family_id: string
          id: string
          last_popup_shown_at: string | null
          last_reminder_at: string | null
          pdf_url: string | null
          refusal_reason: string | null
          refused_at: string | null
          reminder_count: number | null
          school_id: string
          school_year_id: string
          sent_at: string | null
          signature_auth_method: string | null
          signature_code: string | null
          signed_at: string | null
          signed_by: string | null
          signed_pdf_url: string | null
          status: string
          student_id: string
        }
        Insert: {
          content_snapshot?: never
          created_at?: never
          family_id?: never
          id?: never
          last_popup_shown_at?: never
          last_reminder_at?: never
          pdf_url?: never
          refusal_reason?: never
          refused_at?: never
          reminder_count?: never
          school_id?: never
          school_year_id?: never
          sent_at?: never
          signature_auth_method?: never
          signature_code?: never
          signed_at?: never
          signed_by?: never
          signed_pdf_url?: never
          status?: never
          student_id?: never
        }
        Update: {
          content_snapshot?: NonNullable<Json>
          created_at?: never
          family_id?: never
          id?: never
          last_popup_shown_at?: string | null
          last_reminder_at?: string | null
          pdf_url?: never
          refusal_reason?: string | null
          refused_at?: string | null
          reminder_count?: number | null
          school_id?: never
          school_year_id?: never
          sent_at?: string | null
          signature_auth_method?: string | null
          signature_code?: string | null
          signed_at?: string | null
          signed_by?: string | null
          signed_pdf_url?: string | null
          status?: string
          student_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "contracts_family_id_fkey"
            columns: ["school_id", "family_id"]
            isOneToOne: false
            referencedRelation: "families"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "contracts_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "contracts_school_year_id_fkey"
            columns: ["school_id", "school_year_id"]
            isOneToOne: false
            referencedRelation: "school_years"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "contracts_signed_by_fkey"
            columns: ["school_id", "signed_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "contracts_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      enrollment_dossiers: {
        Row: {
          child_birth_date: string | null
          child_first_name: string
          child_gender: string | null
          child_last_name: string
          correction_message: string | null
          created_at: string
          doc_autres: string[] | null
          doc_carnet_sante: string | null
          doc_carte_identite: string | null
          doc_certificat_naissance: string | null
          doc_photo_enfant: string | null
          emergency_contact: string | null
          emergency_phone: string | null
          emergency_relation: string | null
          family_id: string
          health_allergies: string[] | null
          health_blood_type: string | null
          health_current_treatment: string | null
          health_doctor_name: string | null
          health_doctor_phone: string | null
          health_has_pai: boolean | null
          health_insurance_company: string | null
          health_insurance_number: string | null
          health_pai_details: string | null
          id: string
          invoice_id: string | null
          pe_alimentation: string | null
          pe_hygiene: string | null
          pe_sieste: boolean | null
          preferred_duration: string | null
          preferred_group_note: string | null
          preferred_level_id: string | null
          preferred_services: string[] | null
          school_id: string
          status: string
          student_id: string | null
          submitted_at: string | null
          submitted_by: string
          updated_at: string | null
          validated_at: string | null
        }
        Insert: {
          child_birth_date?: string | null
          child_first_name: string
          child_gender?: string | null
          child_last_name: string
          correction_message?: never
          created_at?: never
          doc_autres?: string[] | null
          doc_carnet_sante?: string | null
          doc_carte_identite?: string | null
          doc_certificat_naissance?: string | null
          doc_photo_enfant?: string | null
          emergency_contact?: string | null
          emergency_phone?: string | null
          emergency_relation?: string | null
          family_id: string
          health_allergies?: string[] | null
          health_blood_type?: string | null
          health_current_treatment?: string | null
          health_doctor_name?: string | null
          health_doctor_phone?: string | null
          health_has_pai?: boolean | null
          health_insurance_company?: string | null
          health_insurance_number?: string | null
          health_pai_details?: string | null
          id?: string
          invoice_id?: never
          pe_alimentation?: string | null
          pe_hygiene?: string | null
          pe_sieste?: boolean | null
          preferred_duration?: string | null
          preferred_group_note?: string | null
          preferred_level_id?: string | null
          preferred_services?: string[] | null
          school_id: string
          status: string
          student_id?: never
          submitted_at?: string | null
          submitted_by: string
          updated_at?: never
          validated_at?: never
        }
        Update: {
          child_birth_date?: string | null
          child_first_name?: string
          child_gender?: string | null
          child_last_name?: string
          correction_message?: string | null
          created_at?: never
          doc_autres?: string[] | null
          doc_carnet_sante?: string | null
          doc_carte_identite?: string | null
          doc_certificat_naissance?: string | null
          doc_photo_enfant?: string | null
          emergency_contact?: string | null
          emergency_phone?: string | null
          emergency_relation?: string | null
          family_id?: never
          health_allergies?: string[] | null
          health_blood_type?: string | null
          health_current_treatment?: string | null
          health_doctor_name?: string | null
          health_doctor_phone?: string | null
          health_has_pai?: boolean | null
          health_insurance_company?: string | null
          health_insurance_number?: string | null
          health_pai_details?: string | null
          id?: never
          invoice_id?: never
          pe_alimentation?: string | null
          pe_hygiene?: string | null
          pe_sieste?: boolean | null
          preferred_duration?: string | null
          preferred_group_note?: string | null
          preferred_level_id?: string | null
          preferred_services?: string[] | null
          school_id?: never
          status?: string
          student_id?: never
          submitted_at?: string | null
          submitted_by?: never
          updated_at?: string | null
          validated_at?: never
        }
        Relationships: [
          {
            foreignKeyName: "enrollment_dossiers_family_id_fkey"
            columns: ["school_id", "family_id"]
            isOneToOne: false
            referencedRelation: "families"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "enrollment_dossiers_invoice_id_fkey"
            columns: ["school_id", "invoice_id"]
            isOneToOne: false
            referencedRelation: "invoices"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "enrollment_dossiers_preferred_level_id_fkey"
            columns: ["school_id", "preferred_level_id"]
            isOneToOne: false
            referencedRelation: "levels"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "enrollment_dossiers_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "enrollment_dossiers_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "enrollment_dossiers_submitted_by_fkey"
            columns: ["school_id", "submitted_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      families: {
        Row: {
          address: string | null
          city: string | null
          created_at: string
          email: string | null
          emergency_contact: string | null
          emergency_phone: string | null
          emergency_relation: string | null
          father_name: string | null
          father_profession: string | null
          id: string
          mother_name: string | null
          mother_profession: string | null
          parent_user_id: string | null
          phone_primary: string
          phone_secondary: string | null
          school_id: string
        }
        Insert: {
          address?: string | null
          city?: string | null
          created_at?: never
          email?: string | null
          emergency_contact?: string | null
          emergency_phone?: string | null
          emergency_relation?: string | null
          father_name?: string | null
          father_profession?: string | null
          id?: string
          mother_name?: string | null
          mother_profession?: string | null
          parent_user_id?: never
          phone_primary?: string
          phone_secondary?: string | null
          school_id: string
        }
        Update: {
          address?: string | null
          city?: string | null
          created_at?: never
          email?: string | null
          emergency_contact?: string | null
          emergency_phone?: string | null
          emergency_relation?: string | null
          father_name?: string | null
          father_profession?: never
          id?: never
          mother_name?: string | null
          mother_profession?: never
          parent_user_id?: never
          phone_primary?: string
          phone_secondary?: string | null
          school_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "families_parent_user_id_fkey"
            columns: ["school_id", "parent_user_id"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "families_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      family_members: {
        Row: {
          created_at: string
          family_id: string
          id: string
          school_id: string
          user_id: string
        }
        Insert: {
          created_at?: never
          family_id?: never
          id?: never
          school_id?: never
          user_id?: never
        }
        Update: {
          created_at?: never
          family_id?: never
          id?: never
          school_id?: never
          user_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "family_members_family_id_fkey"
            columns: ["school_id", "family_id"]
            isOneToOne: false
            referencedRelation: "families"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "family_members_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "family_members_user_id_fkey"
            columns: ["school_id", "user_id"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      fee_types: {
        Row: {
          created_at: string
          frequency: string
          id: string
          is_custom: boolean
          name: string
          school_id: string
        }
        Insert: {
          created_at?: never
          frequency?: never
          id?: never
          is_custom?: never
          name?: never
          school_id?: never
        }
        Update: {
          created_at?: never
          frequency?: never
          id?: never
          is_custom?: never
          name?: never
          school_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "fee_types_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      garde_reservations: {
        Row: {
          billed: boolean
          created_at: string
          date: string
          end_time: string
          family_id: string
          garde_slot_id: string | null
          id: string
          invoice_id: string | null
          price: number
          reservation_type: string
          reserved_by: string
          school_id: string
          start_time: string
          status: string
          student_id: string
        }
        Insert: {
          billed?: never
          created_at?: never
          date?: never
          end_time?: never
          family_id?: never
          garde_slot_id?: never
          id?: never
          invoice_id?: never
          price?: never
          reservation_type?: never
          reserved_by?: never
          school_id?: never
          start_time?: never
          status?: never
          student_id?: never
        }
        Update: {
          billed?: never
          created_at?: never
          date?: never
          end_time?: never
          family_id?: never
          garde_slot_id?: never
          id?: never
          invoice_id?: never
          price?: never
          reservation_type?: never
          reserved_by?: never
          school_id?: never
          start_time?: never
          status?: never
          student_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "garde_reservations_family_id_fkey"
            columns: ["school_id", "family_id"]
            isOneToOne: false
            referencedRelation: "families"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "garde_reservations_garde_slot_id_fkey"
            columns: ["school_id", "garde_slot_id"]
            isOneToOne: false
            referencedRelation: "garde_slots"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "garde_reservations_invoice_id_fkey"
            columns: ["school_id", "invoice_id"]
            isOneToOne: false
            referencedRelation: "invoices"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "garde_reservations_reserved_by_fkey"
            columns: ["school_id", "reserved_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "garde_reservations_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "garde_reservations_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      garde_slots: {
        Row: {
          capacity: number
          created_at: string
          day_of_week: number | null
          end_time: string
          id: string
          is_active: boolean
          name: string | null
          price: number
          school_id: string
          slot_type: string
          start_time: string
        }
        Insert: {
          capacity?: number
          created_at?: never
          day_of_week?: number | null
          end_time: string
          id?: string
          is_active?: boolean
          name?: string | null
          price?: number
          school_id: string
          slot_type?: string
          start_time: string
        }
        Update: {
          capacity?: number
          created_at?: never
          day_of_week?: number | null
          end_time?: string
          id?: never
          is_active?: boolean
          name?: string | null
          price?: number
          school_id?: never
          slot_type?: string
          start_time?: string
        }
        Relationships: [
          {
            foreignKeyName: "garde_slots_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      health_records: {
        Row: {
          allergies: string[] | null
          blood_type: string | null
          chronic_conditions: string[] | null
          created_at: string
          current_treatment: string | null
          doctor_name: string | null
          doctor_phone: string | null
          has_pai: boolean | null
          id: string
          insurance_company: string | null
          insurance_number: string | null
          notes: string | null
          pai_details: string | null
          school_id: string
          student_id: string
          vaccinations: NonNullable<Json>
          wears_glasses: boolean | null
        }
        Insert: {
          allergies?: string[] | null
          blood_type?: string | null
          chronic_conditions?: string[] | null
          created_at?: never
          current_treatment?: string | null
          doctor_name?: string | null
          doctor_phone?: string | null
          has_pai?: boolean | null
          id?: never
          insurance_company?: string | null
          insurance_number?: string | null
          notes?: string | null
          pai_details?: string | null
          school_id: string
          student_id: string
          vaccinations?: never
          wears_glasses?: boolean | null
        }
        Update: {
          allergies?: string[] | null
          blood_type?: string | null
          chronic_conditions?: string[] | null
          created_at?: never
          current_treatment?: string | null
          doctor_name?: string | null
          doctor_phone?: string | null
          has_pai?: boolean | null
          id?: never
          insurance_company?: string | null
          insurance_number?: string | null
          notes?: string | null
          pai_details?: string | null
          school_id?: string
          student_id?: string
          vaccinations?: never
          wears_glasses?: boolean | null
        }
        Relationships: [
          {
            foreignKeyName: "health_records_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "health_records_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      invoice_lines: {
        Row: {
          amount_mad: number
          booking_day: string | null
          booking_id: string | null
          covered_periods: string[]
          created_at: string
          description: string
          fee_type_id: string | null
          id: string
          invoice_id: string
          reduction_amount: number
          reduction_id: string | null
          school_id: string
        }
        Insert: {
          amount_mad?: never
          booking_day?: never
          booking_id?: never
          covered_periods?: never
          created_at?: never
          description?: never
          fee_type_id?: never
          id?: never
          invoice_id?: never
          reduction_amount?: never
          reduction_id?: never
          school_id?: never
        }
        Update: {
          amount_mad?: never
          booking_day?: never
          booking_id?: never
          covered_periods?: never
          created_at?: never
          description?: never
          fee_type_id?: never
          id?: never
          invoice_id?: never
          reduction_amount?: never
          reduction_id?: never
          school_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "invoice_lines_fee_type_id_fkey"
            columns: ["school_id", "fee_type_id"]
            isOneToOne: false
            referencedRelation: "fee_types"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "invoice_lines_invoice_id_fkey"
            columns: ["school_id", "invoice_id"]
            isOneToOne: false
            referencedRelation: "invoices"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "invoice_lines_reduction_id_fkey"
            columns: ["school_id", "reduction_id"]
            isOneToOne: false
            referencedRelation: "reductions"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "invoice_lines_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      invoices: {
        Row: {
          billed_child_name: string | null
          billed_parent_name: string | null
          bookings_month: string | null
          created_at: string
          do_not_regenerate: boolean
          due_date: string | null
          family_id: string
          id: string
          invoice_number: string
          is_auto: boolean
          last_reminder_at: string | null
          notes: string | null
          period: string | null
          reminder_count: number
          school_id: string
          school_year_id: string
          status: string
          student_id: string | null
          total_mad: number
          updated_at: string | null
        }
        Insert: {
          billed_child_name?: never
          billed_parent_name?: never
          bookings_month?: never
          created_at?: never
          do_not_regenerate?: never
          due_date?: never
          family_id?: never
          id?: never
          invoice_number?: never
          is_auto?: never
          last_reminder_at?: never
          notes?: never
          period?: never
          reminder_count?: never
          school_id?: never
          school_year_id?: never
          status?: never
          student_id?: never
          total_mad?: never
          updated_at?: never
        }
        Update: {
          billed_child_name?: never
          billed_parent_name?: never
          bookings_month?: never
          created_at?: never
          do_not_regenerate?: boolean
          due_date?: never
          family_id?: never
          id?: never
          invoice_number?: never
          is_auto?: never
          last_reminder_at?: string | null
          notes?: never
          period?: never
          reminder_count?: number
          school_id?: never
          school_year_id?: never
          status?: string
          student_id?: never
          total_mad?: never
          updated_at?: string | null
        }
        Relationships: [
          {
            foreignKeyName: "invoices_family_id_fkey"
            columns: ["school_id", "family_id"]
            isOneToOne: false
            referencedRelation: "families"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "invoices_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "invoices_school_year_id_fkey"
            columns: ["school_id", "school_year_id"]
            isOneToOne: false
            referencedRelation: "school_years"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "invoices_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      level_fees: {
        Row: {
          amount_mad: number
          amount_mad_demi: number | null
          created_at: string
          fee_type_id: string
          id: string
          level_id: string
          school_id: string
        }
        Insert: {
          amount_mad: number
          amount_mad_demi?: never
          created_at?: never
          fee_type_id: string
          id?: string
          level_id: string
          school_id: string
        }
        Update: {
          amount_mad?: number
          amount_mad_demi?: never
          created_at?: never
          fee_type_id?: never
          id?: never
          level_id?: never
          school_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "level_fees_fee_type_id_fkey"
            columns: ["school_id", "fee_type_id"]
            isOneToOne: false
            referencedRelation: "fee_types"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "level_fees_level_id_fkey"
            columns: ["school_id", "level_id"]
            isOneToOne: false
            referencedRelation: "levels"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "level_fees_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      levels: {
        Row: {
          created_at: string
          id: string
          name: string
          profile: string
          school_id: string
          sort_order: number
        }
        Insert: {
          created_at?: never
          id?: never
          name?: never
          profile?: never
          school_id?: never
          sort_order?: never
        }
        Update: {
          created_at?: never
          id?: never
          name?: never
          profile?: never
          school_id?: never
          sort_order?: never
        }
        Relationships: [
          {
            foreignKeyName: "levels_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      meal_reservations: {
        Row: {
          billed: boolean
          cancelled: boolean
          created_at: string
          date: string
          family_id: string
          id: string
          invoice_id: string | null
          price: number | null
          reservation_type: string
          reserved_by: string
          school_id: string
          status: string
          student_id: string
          week_booking_id: string | null
        }
        Insert: {
          billed?: never
          cancelled?: never
          created_at?: never
          date?: never
          family_id?: never
          id?: never
          invoice_id?: never
          price?: never
          reservation_type?: never
          reserved_by?: never
          school_id?: never
          status?: never
          student_id?: never
          week_booking_id?: never
        }
        Update: {
          billed?: never
          cancelled?: never
          created_at?: never
          date?: never
          family_id?: never
          id?: never
          invoice_id?: never
          price?: never
          reservation_type?: never
          reserved_by?: never
          school_id?: never
          status?: never
          student_id?: never
          week_booking_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "meal_reservations_family_id_fkey"
            columns: ["school_id", "family_id"]
            isOneToOne: false
            referencedRelation: "families"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "meal_reservations_invoice_id_fkey"
            columns: ["school_id", "invoice_id"]
            isOneToOne: false
            referencedRelation: "invoices"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "meal_reservations_reserved_by_fkey"
            columns: ["school_id", "reserved_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "meal_reservations_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "meal_reservations_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "meal_reservations_week_booking_id_fkey"
            columns: ["school_id", "week_booking_id"]
            isOneToOne: false
            referencedRelation: "meal_week_bookings"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      meal_week_bookings: {
        Row: {
          created_at: string
          days: string[]
          family_id: string
          id: string
          invoice_id: string | null
          price: number
          reserved_by: string
          school_id: string
          status: string
          student_id: string
          week_start: string
        }
        Insert: {
          created_at?: never
          days?: never
          family_id?: never
          id?: never
          invoice_id?: never
          price?: never
          reserved_by?: never
          school_id?: never
          status?: never
          student_id?: never
          week_start?: never
        }
        Update: {
          created_at?: never
          days?: never
          family_id?: never
          id?: never
          invoice_id?: never
          price?: never
          reserved_by?: never
          school_id?: never
          status?: never
          student_id?: never
          week_start?: never
        }
        Relationships: [
          {
            foreignKeyName: "meal_week_bookings_family_id_fkey"
            columns: ["school_id", "family_id"]
            isOneToOne: false
            referencedRelation: "families"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "meal_week_bookings_invoice_id_fkey"
            columns: ["school_id", "invoice_id"]
            isOneToOne: false
            referencedRelation: "invoices"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "meal_week_bookings_reserved_by_fkey"
            columns: ["school_id", "reserved_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "meal_week_bookings_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "meal_week_bookings_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      menus: {
        Row: {
          created_at: string
          date: string
          dessert: string | null
          drink: string | null
          gouter: string | null
          id: string
          is_published: boolean
          main_course: string | null
          school_id: string
          side: string | null
          starter: string | null
          updated_at: string | null
          week_number: number | null
        }
        Insert: {
          created_at?: never
          date: string
          dessert?: string | null
          drink?: string | null
          gouter?: string | null
          id?: never
          is_published?: boolean
          main_course?: string | null
          school_id: string
          side?: string | null
          starter?: string | null
          updated_at?: string | null
          week_number?: number | null
        }
        Update: {
          created_at?: never
          date?: string
          dessert?: string | null
          drink?: string | null
          gouter?: string | null
          id?: never
          is_published?: boolean
          main_course?: string | null
          school_id?: string
          side?: string | null
          starter?: string | null
          updated_at?: string | null
          week_number?: number | null
        }
        Relationships: [
          {
            foreignKeyName: "menus_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      notifications: {
        Row: {
          action_url: string | null
          body: string | null
          created_at: string
          details: Json | null
          entity_id: string | null
          entity_type: string | null
          id: string
          is_read: boolean
          is_urgent: boolean
          kind: string | null
          module: string
          notification_type: string | null
          school_id: string
          title: string | null
          user_id: string
        }
        Insert: {
          action_url?: never
          body?: never
          created_at?: never
          details?: never
          entity_id?: never
          entity_type?: never
          id?: never
          is_read?: never
          is_urgent?: never
          kind?: never
          module?: never
          notification_type?: never
          school_id?: never
          title?: never
          user_id?: never
        }
        Update: {
          action_url?: never
          body?: never
          created_at?: never
          details?: never
          entity_id?: never
          entity_type?: never
          id?: never
          is_read?: never
          is_urgent?: never
          kind?: never
          module?: never
          notification_type?: never
          school_id?: never
          title?: never
          user_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "notifications_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "notifications_user_id_fkey"
            columns: ["school_id", "user_id"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      payments: {
        Row: {
          amount_mad: number
          created_at: string
          declared_by: string | null
          family_id: string
          id: string
          invoice_id: string
          method: string
          notes: string | null
          payment_date: string
          receipt_url: string | null
          received_by: string | null
          reference: string | null
          school_id: string
          status: string
          updated_at: string
        }
        Insert: {
          amount_mad?: never
          created_at?: never
          declared_by?: never
          family_id?: never
          id?: never
          invoice_id?: never
          method?: never
          notes?: never
          payment_date?: never
          receipt_url?: never
          received_by?: never
          reference?: never
          school_id?: never
          status?: never
          updated_at?: never
        }
        Update: {
          amount_mad?: never
          created_at?: never
          declared_by?: never
          family_id?: never
          id?: never
          invoice_id?: never
          method?: never
          notes?: never
          payment_date?: never
          receipt_url?: never
          received_by?: never
          reference?: never
          school_id?: never
          status?: string
          updated_at?: string
        }
        Relationships: [
          {
            foreignKeyName: "payments_declared_by_fkey"
            columns: ["school_id", "declared_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "payments_family_id_fkey"
            columns: ["school_id", "family_id"]
            isOneToOne: false
            referencedRelation: "families"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "payments_invoice_id_fkey"
            columns: ["school_id", "invoice_id"]
            isOneToOne: false
            referencedRelation: "invoices"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "payments_received_by_fkey"
            columns: ["school_id", "received_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "payments_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      pe_daily_records: {
        Row: {
          activity_description: string | null
          activity_domain: string | null
          created_at: string
          date: string
          diaper_type: string | null
          id: string
          incident_action: string | null
          incident_location: string | null
          incident_type: string | null
          is_staff_only: boolean
          meal_detail: string | null
          meal_type: string | null
          mood: string | null
          nap_end: string | null
          nap_quality: string | null
          nap_start: string | null
          notify_parent: boolean
          observation: string | null
          photo_caption: string | null
          photo_url: string | null
          photo_urls: string[] | null
          quantity: string | null
          record_type: string
          recorded_by: string
          school_id: string
          student_id: string
          time: string | null
        }
        Insert: {
          activity_description?: string | null
          activity_domain?: string | null
          created_at?: never
          date: string
          diaper_type?: string | null
          id?: string
          incident_action?: string | null
          incident_location?: string | null
          incident_type?: string | null
          is_staff_only?: boolean
          meal_detail?: string | null
          meal_type?: string | null
          mood?: string | null
          nap_end?: string | null
          nap_quality?: string | null
          nap_start?: string | null
          notify_parent?: boolean
          observation?: string | null
          photo_caption?: string | null
          photo_url?: string | null
          photo_urls?: string[] | null
          quantity?: string | null
          record_type: string
          recorded_by: string
          school_id: string
          student_id: string
          time?: string | null
        }
        Update: {
          activity_description?: never
          activity_domain?: never
          created_at?: never
          date?: never
          diaper_type?: never
          id?: never
          incident_action?: never
          incident_location?: never
          incident_type?: never
          is_staff_only?: never
          meal_detail?: never
          meal_type?: never
          mood?: never
          nap_end?: string | null
          nap_quality?: string | null
          nap_start?: never
          notify_parent?: never
          observation?: string | null
          photo_caption?: never
          photo_url?: never
          photo_urls?: never
          quantity?: never
          record_type?: never
          recorded_by?: never
          school_id?: never
          student_id?: never
          time?: never
        }
        Relationships: [
          {
            foreignKeyName: "pe_daily_records_recorded_by_fkey"
            columns: ["school_id", "recorded_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "pe_daily_records_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "pe_daily_records_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      photos: {
        Row: {
          album_id: string
          caption: string | null
          created_at: string
          id: string
          school_id: string
          uploaded_by: string
          url: string
        }
        Insert: {
          album_id: string
          caption?: string | null
          created_at?: never
          id?: string
          school_id: string
          uploaded_by: string
          url: string
        }
        Update: {
          album_id?: never
          caption?: never
          created_at?: never
          id?: never
          school_id?: never
          uploaded_by?: never
          url?: never
        }
        Relationships: [
          {
            foreignKeyName: "photos_album_id_fkey"
            columns: ["school_id", "album_id"]
            isOneToOne: false
            referencedRelation: "albums"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "photos_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "photos_uploaded_by_fkey"
            columns: ["school_id", "uploaded_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      pickup_authorizations: {
        Row: {
          authorized_name: string
          authorized_relation: string | null
          cin: string | null
          created_at: string
          created_by: string
          departure_date: string | null
          id: string
          method: string
          photo_url: string | null
          revoked_at: string | null
          scanned_at: string | null
          scanned_by: string | null
          school_id: string
          status: string
          student_id: string
          token: string
        }
        Insert: {
          authorized_name: string
          authorized_relation?: string | null
          cin?: string | null
          created_at?: never
          created_by?: string
          departure_date?: never
          id?: string
          method?: string
          photo_url?: string | null
          revoked_at?: never
          scanned_at?: never
          scanned_by?: never
          school_id: string
          status?: never
          student_id: string
          token?: never
        }
        Update: {
          authorized_name?: never
          authorized_relation?: never
          cin?: never
          created_at?: never
          created_by?: never
          departure_date?: never
          id?: never
          method?: never
          photo_url?: never
          revoked_at?: string | null
          scanned_at?: never
          scanned_by?: never
          school_id?: never
          status?: string
          student_id?: never
          token?: never
        }
        Relationships: [
          {
            foreignKeyName: "pickup_authorizations_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "pickup_authorizations_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      pickup_log: {
        Row: {
          authorization_id: string | null
          created_at: string
          id: string
          is_authorized_parent: boolean
          method: string
          picked_up_at: string
          picked_up_by: string
          proof_photo_url: string | null
          relation: string | null
          scanned_by: string
          school_id: string
          student_id: string
        }
        Insert: {
          authorization_id?: never
          created_at?: never
          id?: never
          is_authorized_parent?: never
          method?: never
          picked_up_at?: never
          picked_up_by?: never
          proof_photo_url?: never
          relation?: never
          scanned_by?: never
          school_id?: never
          student_id?: never
        }
        Update: {
          authorization_id?: never
          created_at?: never
          id?: never
          is_authorized_parent?: never
          method?: never
          picked_up_at?: never
          picked_up_by?: never
          proof_photo_url?: never
          relation?: never
          scanned_by?: never
          school_id?: never
          student_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "pickup_log_authorization_id_fkey"
            columns: ["school_id", "authorization_id"]
            isOneToOne: false
            referencedRelation: "pickup_authorizations"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "pickup_log_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "pickup_log_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      private_messages: {
        Row: {
          attachment_urls: string[] | null
          body: string
          created_at: string
          deleted_at: string | null
          id: string
          is_read: boolean
          read_at: string | null
          recipient_id: string
          reply_to_id: string | null
          school_id: string
          sender_id: string
          subject: string | null
          updated_at: string
        }
        Insert: {
          attachment_urls?: string[] | null
          body?: string
          created_at?: never
          deleted_at?: never
          id?: string
          is_read?: boolean
          read_at?: never
          recipient_id: string
          reply_to_id?: string | null
          school_id: string
          sender_id: string
          subject?: never
          updated_at?: never
        }
        Update: {
          attachment_urls?: never
          body?: never
          created_at?: never
          deleted_at?: never
          id?: never
          is_read?: never
          read_at?: never
          recipient_id?: never
          reply_to_id?: never
          school_id?: never
          sender_id?: never
          subject?: never
          updated_at?: never
        }
        Relationships: [
          {
            foreignKeyName: "private_messages_recipient_id_fkey"
            columns: ["school_id", "recipient_id"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "private_messages_reply_to_id_fkey"
            columns: ["school_id", "reply_to_id"]
            isOneToOne: false
            referencedRelation: "private_messages"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "private_messages_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "private_messages_sender_id_fkey"
            columns: ["school_id", "sender_id"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      push_tokens: {
        Row: {
          app_version: string | null
          created_at: string
          expo_token: string
          id: string
          language: string
          platform: string
          school_id: string
          session_id: string | null
          updated_at: string | null
          user_id: string
        }
        Insert: {
          app_version?: string | null
          created_at?: never
          expo_token: string
          id?: never
          language?: string
          platform: string
          school_id: string
          session_id?: never
          updated_at?: string | null
          user_id: string
        }
        Update: {
          app_version?: string | null
          created_at?: never
          expo_token?: string
          id?: never
          language?: string
          platform?: string
          school_id?: string
          session_id?: never
          updated_at?: string | null
          user_id?: string
        }
        Relationships: [
          {
            foreignKeyName: "push_tokens_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "push_tokens_user_id_fkey"
            columns: ["school_id", "user_id"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      reductions: {
        Row: {
          applies_to: string[]
          applies_to_duration: string
          created_at: string
          cumul_rule: string
          icon: string | null
          id: string
          is_active: boolean
          is_auto: boolean
          min_children: number
          name: string
          school_id: string
          type: string
          value: number
        }
        Insert: {
          applies_to?: string[]
          applies_to_duration?: string
          created_at?: never
          cumul_rule?: string
          icon?: string | null
          id?: string
          is_active?: boolean
          is_auto?: boolean
          min_children?: number
          name: string
          school_id: string
          type: string
          value: number
        }
        Update: {
          applies_to?: string[]
          applies_to_duration?: string
          created_at?: never
          cumul_rule?: string
          icon?: string | null
          id?: never
          is_active?: boolean
          is_auto?: boolean
          min_children?: number
          name?: string
          school_id?: never
          type?: string
          value?: number
        }
        Relationships: [
          {
            foreignKeyName: "reductions_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      reminder_messages: {
        Row: {
          channel: string
          created_at: string
          family_id: string
          id: string
          invoice_ids: string[]
          message: string | null
          school_id: string
          sent_by: string | null
        }
        Insert: {
          channel: string
          created_at?: never
          family_id: string
          id?: never
          invoice_ids: string[]
          message?: string | null
          school_id: string
          sent_by?: string | null
        }
        Update: {
          channel?: never
          created_at?: never
          family_id?: never
          id?: never
          invoice_ids?: never
          message?: never
          school_id?: never
          sent_by?: never
        }
        Relationships: [
          {
            foreignKeyName: "reminder_messages_family_id_fkey"
            columns: ["school_id", "family_id"]
            isOneToOne: false
            referencedRelation: "families"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "reminder_messages_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "reminder_messages_sent_by_fkey"
            columns: ["school_id", "sent_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      roles: {
        Row: {
          created_at: string
          id: string
          name: string
          school_id: string
        }
        Insert: {
          created_at?: never
          id?: never
          name?: never
          school_id?: never
        }
        Update: {
          created_at?: never
          id?: never
          name?: never
          school_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "roles_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      school_config: {
        Row: {
          attendance_late_grace_min: number
          attendance_min_children: number
          attendance_schedule: NonNullable<Json>
          auto_invoice_day: number
          auto_invoice_enabled: boolean
          auto_invoice_semestre_months: number
          auto_invoice_trimestre_months: number
          auto_send_credentials: boolean
          bank_account_holder: string | null
          bank_name: string | null
          bank_rib: string | null
          cantine_auto_confirm: boolean
          cantine_menu_mode: string
          cantine_occasional_enabled: boolean
          cantine_occasionnel_prix: number
          cantine_reservation_deadline: string
          cantine_week_enabled: boolean
          cantine_week_price: number | null
          contract_content_version: number
          contract_image_text: string
          contract_paiement_text: string
          contract_parents_text: string
          created_at: string
          garde_auto_confirm: boolean
          garde_demi_journee_day: number | null
          garde_demi_journee_prix: number | null
          garde_quotidien_prix: number | null
          geo_pointage_enabled: boolean
          geo_radius_m: number
          id: string
          moments_daily_limit: number
          moments_enabled: boolean
          moments_max_clips: number
          moments_max_mb: number
          moments_max_seconds: number
          moments_retention_days: number
          msg_parent_to_director: boolean
          msg_parent_to_teacher: boolean
          parent_billing_visible: boolean
          parent_payment_declaration_enabled: boolean
          payment_modes: Json | null
          reglement_interieur_text: string
          reminder_banner_enabled: boolean
          reminder_j_minus_3_enabled: boolean
          reminder_j_plus_1_enabled: boolean
          reminder_j_plus_15_enabled: boolean
          reminder_j_plus_30_enabled: boolean
          reminder_j_plus_7_enabled: boolean
          reminder_popup_enabled: boolean
          reminder_popup_frequency: string
          reminder_popup_snooze_hours: number
          reminder_popup_threshold_days: number
          school_id: string
          school_lat: number | null
          school_lng: number | null
          semester_months: number
          staff_specialties: string[] | null
          timezone: string
          trimester_months: number
        }
        Insert: {
          attendance_late_grace_min?: never
          attendance_min_children?: never
          attendance_schedule?: never
          auto_invoice_day?: never
          auto_invoice_enabled?: never
          auto_invoice_semestre_months?: never
          auto_invoice_trimestre_months?: never
          auto_send_credentials?: never
          bank_account_holder?: never
          bank_name?: never
          bank_rib?: never
          cantine_auto_confirm?: never
          cantine_menu_mode?: never
          cantine_occasional_enabled?: never
          cantine_occasionnel_prix?: never
          cantine_reservation_deadline?: never
          cantine_week_enabled?: never
          cantine_week_price?: never
          contract_content_version?: never
          contract_image_text?: never
          contract_paiement_text?: never
          contract_parents_text?: never
          created_at?: never
          garde_auto_confirm?: never
          garde_demi_journee_day?: never
          garde_demi_journee_prix?: never
          garde_quotidien_prix?: never
          geo_pointage_enabled?: never
          geo_radius_m?: never
          id?: never
          moments_daily_limit?: never
          moments_enabled?: never
          moments_max_clips?: never
          moments_max_mb?: never
          moments_max_seconds?: never
          moments_retention_days?: never
          msg_parent_to_director?: never
          msg_parent_to_teacher?: never
          parent_billing_visible?: never
          parent_payment_declaration_enabled?: never
          payment_modes?: never
          reglement_interieur_text?: never
          reminder_banner_enabled?: never
          reminder_j_minus_3_enabled?: never
          reminder_j_plus_1_enabled?: never
          reminder_j_plus_15_enabled?: never
          reminder_j_plus_30_enabled?: never
          reminder_j_plus_7_enabled?: never
          reminder_popup_enabled?: never
          reminder_popup_frequency?: never
          reminder_popup_snooze_hours?: never
          reminder_popup_threshold_days?: never
          school_id?: never
          school_lat?: never
          school_lng?: never
          semester_months?: never
          staff_specialties?: never
          timezone?: never
          trimester_months?: never
        }
        Update: {
          attendance_late_grace_min?: number
          attendance_min_children?: number
          attendance_schedule?: NonNullable<Json>
          auto_invoice_day?: number
          auto_invoice_enabled?: boolean
          auto_invoice_semestre_months?: number
          auto_invoice_trimestre_months?: number
          auto_send_credentials?: boolean
          bank_account_holder?: string | null
          bank_name?: string | null
          bank_rib?: string | null
          cantine_auto_confirm?: boolean
          cantine_menu_mode?: string
          cantine_occasional_enabled?: boolean
          cantine_occasionnel_prix?: number
          cantine_reservation_deadline?: string
          cantine_week_enabled?: boolean
          cantine_week_price?: number | null
          contract_content_version?: never
          contract_image_text?: never
          contract_paiement_text?: never
          contract_parents_text?: never
          created_at?: never
          garde_auto_confirm?: boolean
          garde_demi_journee_day?: number | null
          garde_demi_journee_prix?: number | null
          garde_quotidien_prix?: number | null
          geo_pointage_enabled?: boolean
          geo_radius_m?: number
          id?: never
          moments_daily_limit?: never
          moments_enabled?: never
          moments_max_clips?: never
          moments_max_mb?: never
          moments_max_seconds?: never
          moments_retention_days?: never
          msg_parent_to_director?: boolean
          msg_parent_to_teacher?: boolean
          parent_billing_visible?: boolean
          parent_payment_declaration_enabled?: boolean
          payment_modes?: never
          reglement_interieur_text?: never
          reminder_banner_enabled?: boolean
          reminder_j_minus_3_enabled?: boolean
          reminder_j_plus_1_enabled?: boolean
          reminder_j_plus_15_enabled?: boolean
          reminder_j_plus_30_enabled?: boolean
          reminder_j_plus_7_enabled?: boolean
          reminder_popup_enabled?: boolean
          reminder_popup_frequency?: string
          reminder_popup_snooze_hours?: number
          reminder_popup_threshold_days?: number
          school_id?: never
          school_lat?: number | null
          school_lng?: number | null
          semester_months?: number
          staff_specialties?: string[] | null
          timezone?: string
          trimester_months?: number
        }
        Relationships: [
          {
            foreignKeyName: "school_config_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: true
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      school_years: {
        Row: {
          closed_by: string | null
          created_at: string
          end_date: string
          id: string
          name: string
          school_id: string
          start_date: string
          status: string
        }
        Insert: {
          closed_by?: never
          created_at?: never
          end_date: string
          id?: string
          name: string
          school_id: string
          start_date: string
          status?: string
        }
        Update: {
          closed_by?: string | null
          created_at?: never
          end_date?: string
          id?: never
          name?: string
          school_id?: never
          start_date?: string
          status?: string
        }
        Relationships: [
          {
            foreignKeyName: "school_years_closed_by_fkey"
            columns: ["school_id", "closed_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "school_years_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      schools: {
        Row: {
          address: string | null
          city: string | null
          cnss: string | null
          created_at: string
          email: string | null
          ice: string | null
          id: string
          if_fiscal: string | null
          logo_url: string | null
          name: string
          patente: string | null
          phone: string | null
          rc: string | null
        }
        Insert: {
          address?: never
          city?: never
          cnss?: never
          created_at?: never
          email?: never
          ice?: never
          id?: never
          if_fiscal?: never
          logo_url?: never
          name?: never
          patente?: never
          phone?: never
          rc?: never
        }
        Update: {
          address?: string | null
          city?: string | null
          cnss?: string | null
          created_at?: never
          email?: string | null
          ice?: string | null
          id?: never
          if_fiscal?: string | null
          logo_url?: string | null
          name?: string
          patente?: string | null
          phone?: string | null
          rc?: string | null
        }
        Relationships: []
      }
      staff_absences: {
        Row: {
          created_at: string
          date: string
          id: string
          reason: string
          school_id: string
          user_id: string
        }
        Insert: {
          created_at?: never
          date?: never
          id?: never
          reason?: never
          school_id?: never
          user_id?: never
        }
        Update: {
          created_at?: never
          date?: never
          id?: never
          reason?: never
          school_id?: never
          user_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "staff_absences_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "staff_absences_user_id_fkey"
            columns: ["school_id", "user_id"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      staff_attendance: {
        Row: {
          created_at: string
          distance_m: number | null
          id: string
          in_zone: boolean | null
          school_id: string
          timestamp: string
          type: string
          user_id: string
        }
        Insert: {
          created_at?: never
          distance_m?: never
          id?: never
          in_zone?: never
          school_id?: never
          timestamp?: never
          type?: never
          user_id?: never
        }
        Update: {
          created_at?: never
          distance_m?: never
          id?: never
          in_zone?: never
          school_id?: never
          timestamp?: never
          type?: never
          user_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "staff_attendance_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "staff_attendance_user_id_fkey"
            columns: ["school_id", "user_id"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      student_absences: {
        Row: {
          created_at: string
          date: string
          id: string
          justified: boolean
          reason: string | null
          school_id: string
          source: string
          student_id: string
        }
        Insert: {
          created_at?: never
          date: string
          id?: never
          justified?: boolean
          reason?: never
          school_id: string
          source?: string
          student_id: string
        }
        Update: {
          created_at?: never
          date?: string
          id?: never
          justified?: boolean
          reason?: never
          school_id?: string
          source?: string
          student_id?: string
        }
        Relationships: [
          {
            foreignKeyName: "student_absences_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "student_absences_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      student_services: {
        Row: {
          created_at: string
          fee_type_id: string
          id: string
          is_active: boolean
          off_months: string[]
          off_since: string | null
          school_id: string
          school_year_id: string
          service: string
          student_id: string
        }
        Insert: {
          created_at?: never
          fee_type_id: string
          id?: never
          is_active?: boolean
          off_months?: never
          off_since?: never
          school_id: string
          school_year_id: string
          service: string
          student_id: string
        }
        Update: {
          created_at?: never
          fee_type_id?: string
          id?: never
          is_active?: boolean
          off_months?: never
          off_since?: never
          school_id?: string
          school_year_id?: string
          service?: string
          student_id?: string
        }
        Relationships: [
          {
            foreignKeyName: "student_services_fee_type_id_fkey"
            columns: ["school_id", "fee_type_id"]
            isOneToOne: false
            referencedRelation: "fee_types"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "student_services_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "student_services_school_year_id_fkey"
            columns: ["school_id", "school_year_id"]
            isOneToOne: false
            referencedRelation: "school_years"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "student_services_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      student_withdrawals: {
        Row: {
          blocked_user_id: string | null
          cancelled_at: string | null
          created_at: string
          effective_date: string
          id: string
          previous_status: string
          reason: string
          reason_details: string | null
          school_id: string
          student_id: string
          withdrawn_by: string
        }
        Insert: {
          blocked_user_id?: never
          cancelled_at?: never
          created_at?: never
          effective_date?: never
          id?: never
          previous_status?: never
          reason?: never
          reason_details?: never
          school_id?: never
          student_id?: never
          withdrawn_by?: never
        }
        Update: {
          blocked_user_id?: never
          cancelled_at?: never
          created_at?: never
          effective_date?: never
          id?: never
          previous_status?: never
          reason?: never
          reason_details?: never
          school_id?: never
          student_id?: never
          withdrawn_by?: never
        }
        Relationships: [
          {
            foreignKeyName: "student_withdrawals_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "student_withdrawals_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "student_withdrawals_withdrawn_by_fkey"
            columns: ["school_id", "withdrawn_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      students: {
        Row: {
          birth_date: string | null
          birth_place: string | null
          class_id: string | null
          created_at: string
          day_mode: string | null
          documents: Json | null
          family_id: string | null
          first_name: string
          gender: string | null
          id: string
          last_name: string
          nationality: string | null
          pe_profile: NonNullable<Json>
          photo_url: string | null
          school_id: string
          school_year_id: string | null
          status: string
        }
        Insert: {
          birth_date?: string | null
          birth_place?: string | null
          class_id?: string | null
          created_at?: never
          day_mode?: never
          documents?: never
          family_id?: string | null
          first_name: string
          gender?: string | null
          id?: string
          last_name: string
          nationality?: string | null
          pe_profile?: NonNullable<Json>
          photo_url?: string | null
          school_id: string
          school_year_id?: string | null
          status?: string
        }
        Update: {
          birth_date?: string | null
          birth_place?: string | null
          class_id?: string | null
          created_at?: never
          day_mode?: never
          documents?: never
          family_id?: never
          first_name?: string
          gender?: string | null
          id?: never
          last_name?: string
          nationality?: string | null
          pe_profile?: NonNullable<Json>
          photo_url?: string | null
          school_id?: never
          school_year_id?: string | null
          status?: string
        }
        Relationships: [
          {
            foreignKeyName: "students_class_id_fkey"
            columns: ["school_id", "class_id"]
            isOneToOne: false
            referencedRelation: "classes"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "students_family_id_fkey"
            columns: ["school_id", "family_id"]
            isOneToOne: false
            referencedRelation: "families"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "students_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "students_school_year_id_fkey"
            columns: ["school_id", "school_year_id"]
            isOneToOne: false
            referencedRelation: "school_years"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      subjects: {
        Row: {
          created_at: string
          id: string
          name: string
          school_id: string
        }
        Insert: {
          created_at?: never
          id?: never
          name: string
          school_id: string
        }
        Update: {
          created_at?: never
          id?: never
          name?: never
          school_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "subjects_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      supply_item_types: {
        Row: {
          color: string
          created_at: string
          icon: string
          id: string
          is_active: boolean
          label: string
          school_id: string
          sort_order: number
        }
        Insert: {
          color: string
          created_at?: never
          icon: string
          id?: string
          is_active?: boolean
          label: string
          school_id: string
          sort_order: number
        }
        Update: {
          color?: string
          created_at?: never
          icon?: string
          id?: never
          is_active?: boolean
          label?: string
          school_id?: never
          sort_order?: number
        }
        Relationships: [
          {
            foreignKeyName: "supply_item_types_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
      supply_request_marks: {
        Row: {
          created_at: string
          family_id: string
          id: string
          marked_at: string
          request_id: string
          status: string
        }
        Insert: {
          created_at?: never
          family_id?: never
          id?: never
          marked_at?: never
          request_id?: never
          status?: never
        }
        Update: {
          created_at?: never
          family_id?: never
          id?: never
          marked_at?: never
          request_id?: never
          status?: never
        }
        Relationships: [
          {
            foreignKeyName: "supply_request_marks_family_id_fkey"
            columns: ["family_id"]
            isOneToOne: false
            referencedRelation: "families"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "supply_request_marks_request_id_fkey"
            columns: ["request_id"]
            isOneToOne: false
            referencedRelation: "supply_requests"
            referencedColumns: ["id"]
          },
        ]
      }
      supply_requests: {
        Row: {
          acknowledged_at: string | null
          brought: number
          class_id: string | null
          created_at: string
          due_date: string | null
          id: string
          is_urgent: boolean
          item_icon_snapshot: string
          item_label_snapshot: string
          item_type_id: string | null
          notes: string | null
          qty_label: string | null
          reported_by: string
          resolved_at: string | null
          school_id: string
          status: string
          student_id: string | null
        }
        Insert: {
          acknowledged_at?: never
          brought?: never
          class_id?: string | null
          created_at?: never
          due_date?: string | null
          id?: string
          is_urgent?: boolean
          item_icon_snapshot: string
          item_label_snapshot: string
          item_type_id?: string | null
          notes?: string | null
          qty_label?: string | null
          reported_by: string
          resolved_at?: never
          school_id: string
          status?: never
          student_id?: string | null
        }
        Update: {
          acknowledged_at?: never
          brought?: never
          class_id?: never
          created_at?: never
          due_date?: never
          id?: never
          is_urgent?: never
          item_icon_snapshot?: never
          item_label_snapshot?: never
          item_type_id?: never
          notes?: never
          qty_label?: never
          reported_by?: never
          resolved_at?: never
          school_id?: never
          status?: never
          student_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "supply_requests_class_id_fkey"
            columns: ["school_id", "class_id"]
            isOneToOne: false
            referencedRelation: "classes"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "supply_requests_item_type_id_fkey"
            columns: ["school_id", "item_type_id"]
            isOneToOne: false
            referencedRelation: "supply_item_types"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "supply_requests_reported_by_fkey"
            columns: ["school_id", "reported_by"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "supply_requests_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "supply_requests_student_id_fkey"
            columns: ["school_id", "student_id"]
            isOneToOne: false
            referencedRelation: "students"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      teacher_assignments: {
        Row: {
          class_id: string
          created_at: string
          id: string
          is_main_teacher: boolean
          school_id: string
          school_year_id: string
          subject_id: string
          teacher_id: string
        }
        Insert: {
          class_id: string
          created_at?: never
          id?: never
          is_main_teacher?: boolean
          school_id: string
          school_year_id: string
          subject_id: string
          teacher_id: string
        }
        Update: {
          class_id?: never
          created_at?: never
          id?: never
          is_main_teacher?: boolean
          school_id?: never
          school_year_id?: never
          subject_id?: string
          teacher_id?: never
        }
        Relationships: [
          {
            foreignKeyName: "teacher_assignments_class_id_fkey"
            columns: ["school_id", "class_id"]
            isOneToOne: false
            referencedRelation: "classes"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "teacher_assignments_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
          {
            foreignKeyName: "teacher_assignments_school_year_id_fkey"
            columns: ["school_id", "school_year_id"]
            isOneToOne: false
            referencedRelation: "school_years"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "teacher_assignments_subject_id_fkey"
            columns: ["school_id", "subject_id"]
            isOneToOne: false
            referencedRelation: "subjects"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "teacher_assignments_teacher_id_fkey"
            columns: ["school_id", "teacher_id"]
            isOneToOne: false
            referencedRelation: "users"
            referencedColumns: ["school_id", "id"]
          },
        ]
      }
      users: {
        Row: {
          access_scope: string | null
          auth_id: string | null
          avatar_url: string | null
          cin: string | null
          civility: string | null
          contract_type: string | null
          created_at: string
          email: string | null
          first_name: string | null
          hire_date: string | null
          id: string
          last_name: string | null
          must_change_password: boolean | null
          phone: string | null
          role_id: string
          school_id: string
          status: string
          teaching_specialties: string[] | null
        }
        Insert: {
          access_scope?: never
          auth_id?: never
          avatar_url?: never
          cin?: never
          civility?: never
          contract_type?: never
          created_at?: never
          email?: never
          first_name?: never
          hire_date?: never
          id?: never
          last_name?: never
          must_change_password?: never
          phone?: never
          role_id?: never
          school_id?: never
          status?: never
          teaching_specialties?: never
        }
        Update: {
          access_scope?: string | null
          auth_id?: never
          avatar_url?: string | null
          cin?: string | null
          civility?: string | null
          contract_type?: string | null
          created_at?: never
          email?: string | null
          first_name?: string | null
          hire_date?: string | null
          id?: never
          last_name?: string | null
          must_change_password?: boolean | null
          phone?: string | null
          role_id?: string
          school_id?: never
          status?: string
          teaching_specialties?: string[] | null
        }
        Relationships: [
          {
            foreignKeyName: "accounts_role_id_fkey"
            columns: ["school_id", "role_id"]
            isOneToOne: false
            referencedRelation: "roles"
            referencedColumns: ["school_id", "id"]
          },
          {
            foreignKeyName: "accounts_school_id_fkey"
            columns: ["school_id"]
            isOneToOne: false
            referencedRelation: "schools"
            referencedColumns: ["id"]
          },
        ]
      }
    }
    Views: {
      [_ in never]: never
    }
    Functions: {
      add_member: {
        Args: { p_family_id?: string; p_member: Json }
        Returns: undefined
      }
      announcements_for_me: {
        Args: Record<PropertyKey, never>
        Returns: {
          allow_comments: boolean
          announcement_type: string
          attachment_urls: string[] | null
          author_id: string
          body: string
          cover_photo_url: string | null
          created_at: string
          id: string
          is_published: boolean
          published_at: string | null
          school_id: string
          scope_class_id: string | null
          title: string
          updated_at: string | null
        }[]
        SetofOptions: {
          from: "*"
          to: "announcements"
          isOneToOne: false
          isSetofReturn: true
        }
      }
      auto_generate_invoices: {
        Args: {
          p_dry_run?: boolean
          p_period: string
          p_school_id: string
          p_triggered_by?: string
        }
        Returns: Json
      }
      build_contract_snapshot: {
        Args: { p_invoice_id?: string; p_student_id: string }
        Returns: Json
      }
      cancel_withdrawal: {
        Args: { p_withdrawal_id: string }
        Returns: undefined
      }
      check_email_exists: {
        Args: { p_email: string; p_id?: string }
        Returns: boolean
      }
      check_existing_invoices: {
        Args: { p_period: string; p_school_id: string; p_student_id: string }
        Returns: number
      }
      classes_for_me: {
        Args: Record<PropertyKey, never>
        Returns: {
          capacity: number | null
          created_at: string
          id: string
          level_id: string
          name: string
          school_id: string
          school_year_id: string
        }[]
        SetofOptions: {
          from: "*"
          to: "classes"
          isOneToOne: false
          isSetofReturn: true
        }
      }
      confirm_garde_reservation: {
        Args: { p_confirmed_by: string; p_reservation_id: string }
        Returns: undefined
      }
      count_parent_accounts: {
        Args: { p_school_id: string }
        Returns: {
          families: number
          with_account: number
        }[]
      }
      count_school_conversations: {
        Args: { p_school_id: string }
        Returns: {
          total: number
          unread: number
        }[]
      }
      create_notification: {
        Args: {
          p_action_url: string
          p_body: string
          p_entity_id: string
          p_entity_type: string
          p_is_urgent: boolean
          p_module: string
          p_notification_type: string
          p_school_id: string
          p_title: string
          p_user_id: string
        }
        Returns: undefined
      }
      create_occasional_garde_and_bill: {
        Args: {
          p_amount: number
          p_date: string
          p_family_id: string
          p_garde_slot_id: string
          p_id?: string
          p_method?: string
          p_reserved_by: string
          p_school_id: string
          p_school_year_id: string
          p_student_id: string
        }
        Returns: {
          billed: boolean
          created_at: string
          date: string
          end_time: string
          family_id: string
          garde_slot_id: string | null
          id: string
          invoice_id: string | null
          price: number
          reservation_type: string
          reserved_by: string
          school_id: string
          start_time: string
          status: string
          student_id: string
        }
        SetofOptions: {
          from: "*"
          to: "garde_reservations"
          isOneToOne: true
          isSetofReturn: false
        }
      }
      create_occasional_meal_and_bill: {
        Args: {
          p_amount: number
          p_date: string
          p_family_id: string
          p_id?: string
          p_method?: string
          p_reserved_by: string
          p_school_id: string
          p_school_year_id: string
          p_student_id: string
        }
        Returns: {
          billed: boolean
          cancelled: boolean
          created_at: string
          date: string
          family_id: string
          id: string
          invoice_id: string | null
          price: number | null
          reservation_type: string
          reserved_by: string
          school_id: string
          status: string
          student_id: string
          week_booking_id: string | null
        }
        SetofOptions: {
          from: "*"
          to: "meal_reservations"
          isOneToOne: true
          isSetofReturn: false
        }
      }
      create_student_enrollment: {
        Args: {
          p_address?: string
          p_birth_date?: string
          p_city?: string
          p_class_id: string
          p_documents?: Json
          p_email?: string
          p_emergency_contact?: string
          p_emergency_phone?: string
          p_emergency_relation?: string
          p_family_id?: string
          p_father_name?: string
          p_first_name: string
          p_gender?: string
          p_health?: Json
          p_id?: string
          p_invoice_due_date?: string
          p_invoice_lines?: Json
          p_invoice_period?: string
          p_invoice_total?: number
          p_last_name: string
          p_mother_name?: string
          p_pe_profile?: Json
          p_phone_primary?: string
          p_phone_secondary?: string
          p_photo_url?: string
          p_school_id: string
          p_services?: string[]
          p_student_status?: string
          p_use_existing: boolean
        }
        Returns: Json
      }
      execute_promotion: {
        Args: {
          p_decisions: string
          p_school_id: string
          p_target_year_id: string
        }
        Returns: Json
      }
      expected_days: {
        Args: { p_from: string; p_people: string[]; p_to: string }
        Returns: {
          days: string[]
          person: string
        }[]
      }
      fetch_pending_payments_with_types: {
        Args: { p_school_id: string }
        Returns: {
          amount_mad: number
          father_name: string
          fee_types: string[]
          id: string
          invoice_id: string
          invoice_notes: string
          invoice_number: string
          invoice_total: number
          method: string
          mother_name: string
          notes: string
          payment_date: string
          receipt_url: string
          reference: string
        }[]
      }
      get_announcement_popup: { Args: { p_limit?: number }; Returns: Json }
      get_app_update_policy: { Args: { p_platform: string }; Returns: Json }
      get_billing_balance: {
        Args: {
          p_family_id?: string
          p_school_id: string
          p_student_id?: string
        }
        Returns: {
          balance: number
          total_invoiced: number
          total_paid: number
        }[]
      }
      get_cantine_booking_context: {
        Args: { p_student_id: string }
        Returns: Json
      }
      get_day_head: {
        Args: { p_date: string; p_school_id: string }
        Returns: Json
      }
      get_director_kpis: {
        Args: { p_date: string; p_school_id: string }
        Returns: Json
      }
      get_families_with_balance: {
        Args: { p_school_id: string }
        Returns: {
          balance: number
          father_name: string
          id: string
          mother_name: string
          phone_primary: string
          student_count: number
          total_invoiced: number
          total_paid: number
        }[]
      }
      get_family_totals: {
        Args: { p_school_id: string }
        Returns: {
          families: number
          outstanding: number
          state: string
          total_invoiced: number
        }[]
      }
      get_globally_disabled_modules: {
        Args: Record<PropertyKey, never>
        Returns: string[]
      }
      get_inbox: {
        Args: {
          p_before?: string
          p_before_id?: string
          p_limit?: number
          p_query?: string
          p_school_id: string
          p_user_id: string
        }
        Returns: Json
      }
      get_invoice_totals: {
        Args: { p_school_id: string }
        Returns: {
          invoices: number
          status: string
          total_mad: number
        }[]
      }
      get_maintenance_status: {
        Args: Record<PropertyKey, never>
        Returns: Json
      }
      get_next_invoice_number: {
        Args: { p_school_id: string }
        Returns: string
      }
      get_payment_totals: {
        Args: { p_from: string; p_school_id: string }
        Returns: {
          amount_mad: number
          method: string
          payments: number
        }[]
      }
      get_school_conversations: {
        Args: {
          p_before?: string
          p_before_id?: string
          p_limit?: number
          p_query?: string
          p_school_id: string
          p_unread?: boolean
        }
        Returns: Json
      }
      get_school_open_days: {
        Args: { p_from: string; p_school_id: string; p_to: string }
        Returns: string[]
      }
      list_day_records: {
        Args: {
          p_before?: string
          p_before_id?: string
          p_before_time?: string
          p_date: string
          p_limit: number
          p_school_id: string
          p_types?: string[]
        }
        Returns: {
          activity_description: string | null
          activity_domain: string | null
          created_at: string
          date: string
          diaper_type: string | null
          id: string
          incident_action: string | null
          incident_location: string | null
          incident_type: string | null
          is_staff_only: boolean
          meal_detail: string | null
          meal_type: string | null
          mood: string | null
          nap_end: string | null
          nap_quality: string | null
          nap_start: string | null
          notify_parent: boolean
          observation: string | null
          photo_caption: string | null
          photo_url: string | null
          photo_urls: string[] | null
          quantity: string | null
          record_type: string
          recorded_by: string
          school_id: string
          student_id: string
          time: string | null
        }[]
        SetofOptions: {
          from: "*"
          to: "pe_daily_records"
          isOneToOne: false
          isSetofReturn: true
        }
      }
      list_families: {
        Args: {
          p_after?: string
          p_limit: number
          p_query?: string
          p_school_id: string
          p_state?: string
        }
        Returns: {
          balance: number
          id: string
          name: string
          phone_primary: string
          state: string
          student_count: number
          total_invoiced: number
          total_paid: number
        }[]
      }
      list_family_invoices: {
        Args: {
          p_family_id: string
          p_limit: number
          p_school_id: string
          p_student_id?: string
        }
        Returns: {
          created_at: string
          first_name: string
          id: string
          invoice_number: string
          last_name: string
          months: string[]
          status: string
          total_mad: number
        }[]
      }
      list_invoices: {
        Args: {
          p_after?: string
          p_limit: number
          p_query?: string
          p_school_id: string
          p_sort?: string
          p_status?: string
        }
        Returns: {
          child_name: string
          created_at: string
          family_name: string
          id: string
          invoice_number: string
          status: string
          total_mad: number
        }[]
      }
      list_parent_accounts: {
        Args: {
          p_after?: string
          p_has_account?: boolean
          p_limit: number
          p_query?: string
          p_school_id: string
        }
        Returns: {
          children: Json
          email: string
          father_name: string
          id: string
          mother_name: string
          parent_user_id: string
          phone_primary: string
          phone_secondary: string
          user_email: string
          user_status: string
        }[]
      }
      list_payments: {
        Args: {
          p_after?: string
          p_from?: string
          p_limit: number
          p_method?: string
          p_query?: string
          p_school_id: string
          p_to?: string
        }
        Returns: {
          amount_mad: number
          created_at: string
          family_name: string
          id: string
          invoice_id: string
          invoice_number: string
          method: string
          month_mad: number
          notes: string
          payment_date: string
          reference: string
        }[]
      }
      manage_vaccination: {
        Args: {
          p_action: string
          p_date?: string
          p_index?: number
          p_name?: string
          p_school_id: string
          p_status?: string
          p_student_id: string
        }
        Returns: {
          allergies: string[] | null
          blood_type: string | null
          chronic_conditions: string[] | null
          created_at: string
          current_treatment: string | null
          doctor_name: string | null
          doctor_phone: string | null
          has_pai: boolean | null
          id: string
          insurance_company: string | null
          insurance_number: string | null
          notes: string | null
          pai_details: string | null
          school_id: string
          student_id: string
          vaccinations: NonNullable<Json>
          wears_glasses: boolean | null
        }
        SetofOptions: {
          from: "*"
          to: "health_records"
          isOneToOne: true
          isSetofReturn: false
        }
      }
      mark_all_notifications_read: {
        Args: { p_user_id: string }
        Returns: number
      }
      mark_announcements_seen: { Args: { p_ids: string[] }; Returns: undefined }
      mark_notification_read: {
        Args: { p_notification_id: string }
        Returns: undefined
      }
      may_read_health: { Args: { p_student_id: string }; Returns: boolean }
      remove_staff_specialty: {
        Args: { p_specialty: string }
        Returns: undefined
      }
      rpc_acknowledge_supply: {
        Args: { p_request_id: string }
        Returns: {
          acknowledged_at: string | null
          brought: number
          class_id: string | null
          created_at: string
          due_date: string | null
          id: string
          is_urgent: boolean
          item_icon_snapshot: string
          item_label_snapshot: string
          item_type_id: string | null
          notes: string | null
          qty_label: string | null
          reported_by: string
          resolved_at: string | null
          school_id: string
          status: string
          student_id: string | null
        }
        SetofOptions: {
          from: "*"
          to: "supply_requests"
          isOneToOne: true
          isSetofReturn: false
        }
      }
      rpc_book_meal_weeks: {
        Args: {
          p_ids?: string[]
          p_student_id: string
          p_week_starts: string[]
        }
        Returns: Json
      }
      rpc_cancel_meal_week: {
        Args: { p_booking_id: string }
        Returns: undefined
      }
      rpc_cancel_my_last_clock: { Args: { p_type?: string }; Returns: Json }
      rpc_cancel_payment: { Args: { p_payment_id: string }; Returns: undefined }
      rpc_cancel_supply: {
        Args: { p_request_id: string }
        Returns: {
          acknowledged_at: string | null
          brought: number
          class_id: string | null
          created_at: string
          due_date: string | null
          id: string
          is_urgent: boolean
          item_icon_snapshot: string
          item_label_snapshot: string
          item_type_id: string | null
          notes: string | null
          qty_label: string | null
          reported_by: string
          resolved_at: string | null
          school_id: string
          status: string
          student_id: string | null
        }
        SetofOptions: {
          from: "*"
          to: "supply_requests"
          isOneToOne: true
          isSetofReturn: false
        }
      }
      rpc_clock_staff: {
        Args: {
          p_accuracy?: number
          p_id?: string
          p_lat?: number
          p_lng?: number
          p_type: string
        }
        Returns: Json
      }
      rpc_confirm_payment: {
        Args: { p_payment_id: string }
        Returns: undefined
      }
      rpc_create_invoice: {
        Args: {
          p_due_date?: string
          p_family_id: string
          p_id?: string
          p_lines: Json
          p_notes?: string
          p_period?: string
          p_school_id: string
          p_school_year_id: string
          p_student_id?: string
          p_total_mad: number
        }
        Returns: {
          billed_child_name: string | null
          billed_parent_name: string | null
          bookings_month: string | null
          created_at: string
          do_not_regenerate: boolean
          due_date: string | null
          family_id: string
          id: string
          invoice_number: string
          is_auto: boolean
          last_reminder_at: string | null
          notes: string | null
          period: string | null
          reminder_count: number
          school_id: string
          school_year_id: string
          status: string
          student_id: string | null
          total_mad: number
          updated_at: string | null
        }
        SetofOptions: {
          from: "*"
          to: "invoices"
          isOneToOne: true
          isSetofReturn: false
        }
      }
      rpc_create_payment: {
        Args: {
          p_amount_mad: number
          p_family_id: string
          p_id?: string
          p_invoice_id: string
          p_method: string
          p_notes?: string
          p_payment_date: string
          p_received_by: string
          p_reference?: string
          p_school_id: string
        }
        Returns: Json
      }
      rpc_declare_payment: {
        Args: {
          p_amount_mad: number
          p_declared_by: string
          p_family_id: string
          p_id?: string
          p_invoice_id: string
          p_method: string
          p_notes?: string
          p_payment_date: string
          p_receipt_url?: string
          p_reference?: string
          p_school_id: string
        }
        Returns: Json
      }
      rpc_delete_album: { Args: { p_id: string }; Returns: Json }
      rpc_delete_album_photo: { Args: { p_id: string }; Returns: Json }
      rpc_delete_child_day: {
        Args: { p_date: string; p_student_id: string }
        Returns: undefined
      }
      rpc_delete_garde_reservation: {
        Args: { p_reservation_id: string; p_school_id: string }
        Returns: undefined
      }
      rpc_delete_journal_record: { Args: { p_id: string }; Returns: Json }
      rpc_delete_meal_reservation: {
        Args: { p_reservation_id: string; p_school_id: string }
        Returns: undefined
      }
      rpc_delete_private_message: {
        Args: { p_message_id: string }
        Returns: undefined
      }
      rpc_delete_staff_attendance: {
        Args: { p_id: string }
        Returns: undefined
      }
      rpc_delete_staff_day: {
        Args: { p_date: string; p_user_id: string }
        Returns: undefined
      }
      rpc_director_send_message: {
        Args: {
          p_attachments?: string[]
          p_body: string
          p_id?: string
          p_recipient_id: string
          p_sender_id: string
        }
        Returns: undefined
      }
      rpc_garde_slot_used: {
        Args: { p_date: string; p_garde_slot_id: string }
        Returns: number
      }
      rpc_hand_over_child: {
        Args: {
          p_authorization_id: string
          p_date: string
          p_id?: string
          p_proof_photo_url?: string
          p_time: string
        }
        Returns: Json
      }
      rpc_hand_over_to_parent: {
        Args: {
          p_date: string
          p_first?: boolean
          p_id?: string
          p_picked_up_by: string
          p_relation?: string
          p_student_id: string
          p_time: string
        }
        Returns: undefined
      }
      rpc_justify_absence: {
        Args: { p_date: string; p_reason: string; p_student_id: string }
        Returns: undefined
      }
      rpc_justify_staff_absence: {
        Args: { p_date: string; p_reason: string; p_user_id: string }
        Returns: undefined
      }
      rpc_mark_messages_read: {
        Args: { p_other_user_id: string }
        Returns: undefined
      }
      rpc_moment_delete: { Args: { p_id: string }; Returns: Json }
      rpc_moment_mark_viewed: { Args: { p_ids: string[] }; Returns: undefined }
      rpc_moment_paths: {
        Args: { p_ids: string[] }
        Returns: {
          id: string
          thumb: string
          video: string
        }[]
      }
      rpc_moment_publish: { Args: { p_id: string }; Returns: undefined }
      rpc_moment_reserve: {
        Args: {
          p_caption: string
          p_duration_ms: number
          p_height: number
          p_student_ids: string[]
          p_thumb_bytes: number
          p_video_bytes: number
          p_width: number
        }
        Returns: Json
      }
      rpc_moment_set_saved: {
        Args: { p_ids: string[]; p_saved: boolean }
        Returns: number
      }
      rpc_moment_settings: { Args: Record<PropertyKey, never>; Returns: Json }
      rpc_moment_viewers: { Args: { p_id: string }; Returns: Json }
      rpc_moments_counts: {
        Args: { p_student_ids?: string[] }
        Returns: {
          latest_at: string
          latest_unseen_at: string
          student_id: string
          total: number
          unseen: number
        }[]
      }
      rpc_moments_counts_v2: {
        Args: { p_student_ids?: string[] }
        Returns: {
          latest_at: string
          latest_unseen_at: string
          student_id: string
          total: number
          unseen: number
        }[]
      }
      rpc_moments_list: {
        Args: { p_before?: string; p_limit?: number; p_student_id: string }
        Returns: {
          author_name: string
          can_delete: boolean
          caption: string
          children_count: number
          children_names: string[]
          duration_ms: number
          expires_at: string
          height: number
          id: string
          ready_at: string
          saved: boolean
          seen: boolean
          width: number
        }[]
      }
      rpc_moments_since: {
        Args: { p_limit?: number; p_since: string }
        Returns: {
          author_name: string
          can_delete: boolean
          caption: string
          children_count: number
          children_names: string[]
          duration_ms: number
          expires_at: string
          height: number
          id: string
          ready_at: string
          saved: boolean
          seen: boolean
          width: number
        }[]
      }
      rpc_my_staff_today: { Args: Record<PropertyKey, never>; Returns: Json }
      rpc_request_garde_reservation: {
        Args: {
          p_date: string
          p_family_id: string
          p_garde_slot_id: string
          p_id?: string
          p_reserved_by: string
          p_school_id: string
          p_student_id: string
        }
        Returns: {
          billed: boolean
          created_at: string
          date: string
          end_time: string
          family_id: string
          garde_slot_id: string | null
          id: string
          invoice_id: string | null
          price: number
          reservation_type: string
          reserved_by: string
          school_id: string
          start_time: string
          status: string
          student_id: string
        }
        SetofOptions: {
          from: "*"
          to: "garde_reservations"
          isOneToOne: true
          isSetofReturn: false
        }
      }
      rpc_request_meal_reservation: {
        Args: {
          p_date: string
          p_family_id: string
          p_id?: string
          p_reserved_by: string
          p_school_id: string
          p_student_id: string
        }
        Returns: {
          billed: boolean
          cancelled: boolean
          created_at: string
          date: string
          family_id: string
          id: string
          invoice_id: string | null
          price: number | null
          reservation_type: string
          reserved_by: string
          school_id: string
          status: string
          student_id: string
          week_booking_id: string | null
        }
        SetofOptions: {
          from: "*"
          to: "meal_reservations"
          isOneToOne: true
          isSetofReturn: false
        }
      }
      rpc_resolve_supply: {
        Args: { p_request_id: string }
        Returns: {
          acknowledged_at: string | null
          brought: number
          class_id: string | null
          created_at: string
          due_date: string | null
          id: string
          is_urgent: boolean
          item_icon_snapshot: string
          item_label_snapshot: string
          item_type_id: string | null
          notes: string | null
          qty_label: string | null
          reported_by: string
          resolved_at: string | null
          school_id: string
          status: string
          student_id: string | null
        }
        SetofOptions: {
          from: "*"
          to: "supply_requests"
          isOneToOne: true
          isSetofReturn: false
        }
      }
      rpc_save_announcement: {
        Args: {
          p_allow_comments: boolean
          p_attachment_urls: string[]
          p_body: string
          p_class_ids: string[]
          p_cover_photo_url: string
          p_id: string
          p_new_id?: string
          p_publish: boolean
          p_title: string
          p_type: string
        }
        Returns: {
          allow_comments: boolean
          announcement_type: string
          attachment_urls: string[] | null
          author_id: string
          body: string
          cover_photo_url: string | null
          created_at: string
          id: string
          is_published: boolean
          published_at: string | null
          school_id: string
          scope_class_id: string | null
          title: string
          updated_at: string | null
        }
        SetofOptions: {
          from: "*"
          to: "announcements"
          isOneToOne: true
          isSetofReturn: false
        }
      }
      rpc_set_contract_pdf_url: {
        Args: { p_contract_id: string; p_pdf_url: string; p_signed: boolean }
        Returns: undefined
      }
      rpc_sign_contract: {
        Args: {
          p_auth_method: string
          p_contract_id: string
          p_generated_at?: string
          p_image_consent?: string
          p_signed_by: string
        }
        Returns: Json
      }
      rpc_update_contract_texts: {
        Args: {
          p_image: string
          p_paiement: string
          p_parents: string
          p_reglement: string
          p_school_id: string
        }
        Returns: number
      }
      rpc_update_journal_photos: {
        Args: { p_caption: string; p_id: string; p_photo_urls: string[] }
        Returns: Json
      }
      rpc_upload_signed_contract: {
        Args: {
          p_contract_id: string
          p_signed_pdf_url: string
          p_uploaded_by_staff: string
        }
        Returns: undefined
      }
      rpc_users_public: {
        Args: { p_direction?: boolean; p_ids?: string[] }
        Returns: {
          avatar_url: string
          civility: string
          first_name: string
          id: string
          last_name: string
          role_name: string
        }[]
      }
      rpc_validate_dossier_and_invoice: {
        Args: {
          p_class_id: string
          p_dossier_id: string
          p_due_date: string
          p_id?: string
          p_invoice_lines: Json
          p_invoice_notes?: string
          p_period: string
          p_services: string[]
          p_total_mad: number
          p_updated_at?: string
          p_validated_by: string
        }
        Returns: Json
      }
      rpc_validate_garde_reservation: {
        Args: { p_reservation_id: string; p_validated_by: string }
        Returns: undefined
      }
      rpc_validate_meal_reservation: {
        Args: { p_reservation_id: string; p_validated_by: string }
        Returns: undefined
      }
      run_daily_jobs: { Args: { p_school_id: string }; Returns: Json }
      students_for_me: {
        Args: Record<PropertyKey, never>
        Returns: {
          birth_date: string | null
          birth_place: string | null
          class_id: string | null
          created_at: string
          day_mode: string | null
          documents: Json | null
          family_id: string | null
          first_name: string
          gender: string | null
          id: string
          last_name: string
          nationality: string | null
          pe_profile: NonNullable<Json>
          photo_url: string | null
          school_id: string
          school_year_id: string | null
          status: string
        }[]
        SetofOptions: {
          from: "*"
          to: "students"
          isOneToOne: false
          isSetofReturn: true
        }
      }
      toggle_user_auth_ban: {
        Args: { p_ban: boolean; p_user_id: string }
        Returns: undefined
      }
      validate_dossier: {
        Args: {
          p_class_id: string
          p_dossier_id: string
          p_id?: string
          p_services?: string[]
          p_updated_at?: string
          p_validated_by: string
        }
        Returns: Json
      }
      withdraw_student: {
        Args: {
          p_effective_date: string
          p_id?: string
          p_reason: string
          p_reason_details: string
          p_school_id: string
          p_student_id: string
          p_withdrawn_by: string
        }
        Returns: undefined
      }
    }
    Enums: {
      [_ in never]: never
    }
    CompositeTypes: {
      [_ in never]: never
    }
  }
}

type DatabaseWithoutInternals = Omit<Database, "__InternalSupabase">

type DefaultSchema = DatabaseWithoutInternals[Extract<keyof Database, "public">]

export type Tables<
  DefaultSchemaTableNameOrOptions extends
    | keyof (DefaultSchema["Tables"] & DefaultSchema["Views"])
    | { schema: keyof DatabaseWithoutInternals },
  TableName extends (DefaultSchemaTableNameOrOptions extends {
    schema: keyof DatabaseWithoutInternals
  }
    ? keyof (DatabaseWithoutInternals[DefaultSchemaTableNameOrOptions["schema"]]["Tables"] &
        DatabaseWithoutInternals[DefaultSchemaTableNameOrOptions["schema"]]["Views"])
    : never) = never,
> = DefaultSchemaTableNameOrOptions extends {
  schema: keyof DatabaseWithoutInternals
}
  ? (DatabaseWithoutInternals[DefaultSchemaTableNameOrOptions["schema"]]["Tables"] &
      DatabaseWithoutInternals[DefaultSchemaTableNameOrOptions["schema"]]["Views"])[TableName] extends {
      Row: infer R
    }
    ? R
    : never
  : DefaultSchemaTableNameOrOptions extends keyof (DefaultSchema["Tables"] &
        DefaultSchema["Views"])
    ? (DefaultSchema["Tables"] &
        DefaultSchema["Views"])[DefaultSchemaTableNameOrOptions] extends {
        Row: infer R
      }
      ? R
      : never
    : never

export type TablesInsert<
  DefaultSchemaTableNameOrOptions extends
    | keyof DefaultSchema["Tables"]
    | { schema: keyof DatabaseWithoutInternals },
  TableName extends (DefaultSchemaTableNameOrOptions extends {
    schema: keyof DatabaseWithoutInternals
  }
    ? keyof DatabaseWithoutInternals[DefaultSchemaTableNameOrOptions["schema"]]["Tables"]
    : never) = never,
> = DefaultSchemaTableNameOrOptions extends {
  schema: keyof DatabaseWithoutInternals
}
  ? DatabaseWithoutInternals[DefaultSchemaTableNameOrOptions["schema"]]["Tables"][TableName] extends {
      Insert: infer I
    }
    ? I
    : never
  : DefaultSchemaTableNameOrOptions extends keyof DefaultSchema["Tables"]
    ? DefaultSchema["Tables"][DefaultSchemaTableNameOrOptions] extends {
        Insert: infer I
      }
      ? I
      : never
    : never

export type TablesUpdate<
  DefaultSchemaTableNameOrOptions extends
    | keyof DefaultSchema["Tables"]
    | { schema: keyof DatabaseWithoutInternals },
  TableName extends (DefaultSchemaTableNameOrOptions extends {
    schema: keyof DatabaseWithoutInternals
  }
    ? keyof DatabaseWithoutInternals[DefaultSchemaTableNameOrOptions["schema"]]["Tables"]
    : never) = never,
> = DefaultSchemaTableNameOrOptions extends {
  schema: keyof DatabaseWithoutInternals
}
  ? DatabaseWithoutInternals[DefaultSchemaTableNameOrOptions["schema"]]["Tables"][TableName] extends {
      Update: infer U
    }
    ? U
    : never
  : DefaultSchemaTableNameOrOptions extends keyof DefaultSchema["Tables"]
    ? DefaultSchema["Tables"][DefaultSchemaTableNameOrOptions] extends {
        Update: infer U
      }
      ? U
      : never
    : never

export type Enums<
  DefaultSchemaEnumNameOrOptions extends
    | keyof DefaultSchema["Enums"]
    | { schema: keyof DatabaseWithoutInternals },
  EnumName extends (DefaultSchemaEnumNameOrOptions extends {
    schema: keyof DatabaseWithoutInternals
  }
    ? keyof DatabaseWithoutInternals[DefaultSchemaEnumNameOrOptions["schema"]]["Enums"]
    : never) = never,
> = DefaultSchemaEnumNameOrOptions extends {
  schema: keyof DatabaseWithoutInternals
}
  ? DatabaseWithoutInternals[DefaultSchemaEnumNameOrOptions["schema"]]["Enums"][EnumName]
  : DefaultSchemaEnumNameOrOptions extends keyof DefaultSchema["Enums"]
    ? DefaultSchema["Enums"][DefaultSchemaEnumNameOrOptions]
    : never

export type CompositeTypes<
  PublicCompositeTypeNameOrOptions extends
    | keyof DefaultSchema["CompositeTypes"]
    | { schema: keyof DatabaseWithoutInternals },
  CompositeTypeName extends (PublicCompositeTypeNameOrOptions extends {
    schema: keyof DatabaseWithoutInternals
  }
    ? keyof DatabaseWithoutInternals[PublicCompositeTypeNameOrOptions["schema"]]["CompositeTypes"]
    : never) = never,
> = PublicCompositeTypeNameOrOptions extends {
  schema: keyof DatabaseWithoutInternals
}
  ? DatabaseWithoutInternals[PublicCompositeTypeNameOrOptions["schema"]]["CompositeTypes"][CompositeTypeName]
  : PublicCompositeTypeNameOrOptions extends keyof DefaultSchema["CompositeTypes"]
    ? DefaultSchema["CompositeTypes"][PublicCompositeTypeNameOrOptions]
    : never

export const Constants = {
  public: {
    Enums: {},
  },
} as const
